import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { untilThere } from '@/core/asking/until-there'
import { codes } from '@/domain/api-response'
import type { FeatureSwitch, MallConfig } from '@/domain/settings'
import { phone } from '@/kit'
import { isRecord } from '@/kit/query'
import { perRun } from '@/kit/run'
import { appIdentity } from '@/siteinfo'

const CONFIG = '_APP_CONFIG'

const run = perRun(() => ({
  /** The same object as long as nothing has changed: handing it to the store again then stirs no page. */
  record: undefined as MallConfig | undefined,
  fetching: undefined as Promise<MallConfig> | undefined,
  refreshed: false,
}))

/** One fetch at a time; whoever asks meanwhile shares it. */
function fetchConfig(): Promise<MallConfig> {
  run.refreshed = true
  const fetching: Promise<MallConfig> = request({ url: api.new_integral.config, data: { appid: appIdentity.appid } })
    .then((answer) => {
      const { code, data } = answer
      if (code !== codes.ok || !isRecord(data)) throw answer
      // Whatever was asked for later is newer.
      if (run.fetching !== fetching) return data
      phone.storage.set('funcSetting', data.funcSetting)
      phone.storage.set(CONFIG, data)
      return (run.record = data)
    })
    .finally(() => {
      if (run.fetching === fetching) run.fetching = undefined
    })
  return (run.fetching = fetching)
}

/** The mall's settings, kept from run to run so that the app can show them at once. */
export const mallConfig = {
  /** The stored settings when there are some; the first call of a run renews them in the background. */
  async getConfig(): Promise<MallConfig> {
    const stored = run.record ?? phone.storage.get<MallConfig>(CONFIG)
    if (!isRecord(stored)) return (run.fetching ?? fetchConfig()).catch(({ msg }) => Promise.reject(msg))
    run.record = stored
    if (!run.refreshed) fetchConfig().catch(() => {})
    return stored
  },
  resetConfig(): void {
    phone.storage.remove(CONFIG)
    run.record = run.fetching = undefined
  },
  /** The feature switches as they are now, asked for until they are there: nobody is told that something is closed because an answer got lost. */
  async refreshSettings(): Promise<FeatureSwitch[]> {
    return (await untilThere(() => run.fetching ?? fetchConfig())).funcSetting
  },
}
