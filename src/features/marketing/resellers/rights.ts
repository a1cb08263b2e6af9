/** A part of the reseller screen whose right is missing stays away without a word. */
export const RESELLER_RIGHTS = {
  listView: 'shopOrderView',
  listEdit: 'financeManChargeEdit',
  ruleView: 'marketingManagementView',
  ruleEdit: 'marketingManagementEdit',
} as const
