/** The way of a parcel, the latest stop first. */
export interface ParcelWay {
  status_text: string
  list: { id: number | string; status: string; time: string }[]
}

/** What a carrier tells of a parcel; its way is empty while nobody knows it, or for whoever can't name the receiver. */
export interface TrackingInfo {
  order: { express: string; express_no: string }
  express: ParcelWay | ''
}
