/** What everybody sees has so many points at most, width times height: each takes four bytes of every phone that shows it. */
export const mostPoints = { portrait: 640 ** 2, appraisal: 2048 ** 2 }
