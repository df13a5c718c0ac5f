/** What can be announced, as the servers number it. */
export const forecasts = { series: 0, replaced: 1, daily: 2, timed: 3 } as const
export type Forecast = (typeof forecasts)[keyof typeof forecasts]
