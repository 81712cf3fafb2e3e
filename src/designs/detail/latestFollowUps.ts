/** A follow-up as the pages of objects get the latest of them. */
export interface LatestFollowUp {
  id: string
  /** Time; name, department, employee number and photo of the follower. */
  gjsj?: string
  gjrmc?: string
  gjbmbh: string
  gjrbh: string
  ygtp?: string
  /** Way of following up, and what was written; for "隐号通话" the path of the recording. */
  gjfs?: string
  gjnr?: string
  /** End of the call, and its length in seconds. */
  endTime?: string
  duration?: string
}
