/** A push that is meant for the app and not for the user. What it brings is outside input. */
export interface EventPush<Parameter = object> {
  /** Different for each push, also when two bring the same. */
  pushCode: string
  parameter: { [Name in keyof Parameter]?: unknown }
}

/** A room hears the pushes of one event. They show no notice, and arrive also under the lock. */
export interface PushListener {
  event: string
  hear(push: EventPush<Record<string, unknown>>): unknown
}
