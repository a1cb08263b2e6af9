export interface Camera {
  id?: number
  deviceName: string
  /** Nine digits. */
  serialNo: string
}

/** A camera as the home screen plays it and counts with it. */
export interface Channel {
  deviceSerial: string
  channelName: string
}

export interface HourlyCount {
  index: number
  value: number
}
