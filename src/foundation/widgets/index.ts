export type { Chart, ChartSeries } from './chart/chart'
export { default as ChartView } from './chart/ChartView.vue'
export { default as ChipGroup } from './chooser/ChipGroup.vue'
export { default as ChoiceRow } from './chooser/ChoiceRow.vue'
export { chooseMany, chooseOne, chooseOption, choosePaged } from './chooser/choose'
export type { Chooser, ChooserOrder } from './chooser/chooserCtrl'
export { matchesKeyword, type Option } from './chooser/option'
export { default as TabStrip } from './chooser/TabStrip.vue'
export { default as TreeList } from './chooser/TreeList.vue'
export { chooseEntry, type EntryChoice } from './dictionary/chooseEntry'
export {
  changing,
  deleteEntry,
  markChanged,
  MAX_NAME_LENGTH,
  saveEntry,
  type Dictionary,
  type Draft,
} from './dictionary/dictionary'
export { promptName } from './dictionary/promptName'
export { default as AmountText } from './display/AmountText.vue'
export { default as CheckMark } from './display/CheckMark.vue'
export { default as RowCheck } from './display/RowCheck.vue'
export { default as DetailRows } from './display/DetailRows.vue'
export type { Detail, WithGaps } from './display/details'
export { default as FigureStrip } from './display/FigureStrip.vue'
export { default as StatusTag, type Tone } from './display/StatusTag.vue'
export { useWasSeen } from './display/useWasSeen'
export { default as FilterButton } from './filter/FilterButton.vue'
export type { FilterField, NumberRange, PanelField } from './filter/filterField'
export { useFilters } from './filter/useFilters'
export { default as AreaField } from './form/AreaField.vue'
export { default as ChoiceField } from './form/ChoiceField.vue'
export { default as DateField } from './form/DateField.vue'
export { default as DecimalField } from './form/DecimalField.vue'
export { default as DiallingCodeButton } from './form/DiallingCodeButton.vue'
export { vFocus } from './form/focus'
export { default as FlagField } from './form/FlagField.vue'
export { default as FormGroup } from './form/FormGroup.vue'
export { default as FormRow } from './form/FormRow.vue'
export { default as GrowingTextarea } from './form/GrowingTextarea.vue'
export { default as MoneyField } from './form/MoneyField.vue'
export { default as PickerField } from './form/PickerField.vue'
export { default as SwitchField } from './form/SwitchField.vue'
export { default as TextField } from './form/TextField.vue'
export { useForm, type FieldProps, type Rule } from './form/useForm'
export { useUnsavedGuard } from './form/useUnsavedGuard'
export { getKeyBoardStatus, keyBoardStatus, setKeyBoardStatus } from './keypad/keyBoardStatus'
export { openKeyBoard } from './keypad/openKeyBoard'
export { default as ListRow } from './list/ListRow.vue'
export { default as ListToolbar } from './list/ListToolbar.vue'
export { default as PagedList } from './list/PagedList.vue'
export { default as SearchBar } from './list/SearchBar.vue'
export { default as ToTopButton } from './list/ToTopButton.vue'
export { default as SelectionBar } from './list/selection/SelectionBar.vue'
export { default as SortableList } from './list/SortableList.vue'
export { default as SortButton } from './list/SortButton.vue'
export { useLongPress } from './list/useLongPress'
export {
  usePagedList,
  type LeftList,
  type ListPage,
  type PagedRows,
  type RowKey,
} from './list/usePagedList'
export { withSideFigures } from './list/withSideFigures'
export { useRacing } from './list/useRacing'
export { useSelection } from './list/selection/useSelection'
export { useTickedIds } from './list/selection/useTickedIds'
export { createTicks, useTicks } from './list/selection/useTicks'
export { default as VirtualList } from './list/virtual/VirtualList.vue'
export { default as AnchoredPopover } from './menus/AnchoredPopover.vue'
export { default as DropButton } from './menus/DropButton.vue'
export type { MenuItem } from './menus/menuItem'
export { groupedItems, showActions, showMenu, showOptions } from './menus/menus'
export { default as DecimalInput } from './numbers/DecimalInput.vue'
export { default as QuantityStepper } from './numbers/QuantityStepper.vue'
export {
  periodOfDays,
  periodQuery,
  periodText,
  periodUntilToday,
  presetOf,
  presetPeriod,
  refuseReversed,
  type OpenPeriod,
  type Period,
  type PeriodPreset,
  type PeriodRules,
} from './period/period'
export {
  currentPeriod,
  type StepKind,
  stepKindName,
  type SteppedPeriod,
} from './period/periodSteps'
export { followTodayIn } from './period/followToday'
export { onNewDay } from './period/newDay'
export { default as PeriodStepper } from './period/PeriodStepper.vue'
export { default as PeriodButton } from './period/PeriodButton.vue'
export { default as PeriodChoice } from './period/PeriodChoice.vue'
export { pickPeriod } from './period/pickPeriod'
export { default as QrCode } from './QrCode.vue'
export { default as EmptyState } from './states/EmptyState.vue'
export { default as FailureState } from './states/FailureState.vue'
export { default as LoadView } from './states/LoadView.vue'
export { default as SkeletonRows } from './states/SkeletonRows.vue'
export type { ChosenArea } from './wheels/areaWheels'
export { halfDayText, pickArea, pickDate, pickHalfDay, type HalfDay } from './wheels/wheels'
export { default as FloatingButton } from './floating/FloatingButton.vue'
export { openFloatingTarget, type FloatingTarget } from './floating/floatingTarget'
export { createConfirm, type Notice } from './notices/createConfirm'
export { rearmGuide, showGuideOnce } from './notices/guide'
export { default as GuideBackdrop } from './notices/GuideBackdrop.vue'
export { default as LoadingCover } from './states/LoadingCover.vue'
export { editDescription } from './description/editDescription'
