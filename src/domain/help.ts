/** What people ask about, or tell us about. */
export interface HelpCategory {
  id: number | string
  name: string
}

export interface HelpEntry {
  id: number | string
  title: string
}

/** Who somebody is to themselves, on the pages between them and us. */
export interface HelpedPerson {
  avatar?: string
  nickname?: string
}
