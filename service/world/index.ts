import { DAY } from '../../src/domain/dates'
import { createAccounts } from './accounts'
import { createAddresses } from './addresses'
import { createAdvancements } from './advancements'
import { createAgenda } from './agenda'
import { createAnchors } from './anchors'
import { createApplications } from './applications'
import { createArticles } from './articles'
import { createBank } from './bank'
import { createBankCards } from './bank-cards'
import { createBooks } from './books'
import { createCardPayments } from './card-payments'
import { createCarts } from './carts'
import { createCashOuts } from './cash-outs'
import { createCatalogues } from './catalogues'
import { createClaims } from './claims'
import { createCheckIn } from './check-in'
import { createComments } from './comments'
import { createCompensations } from './compensations'
import { createConversion } from './conversion'
import { createCoupons } from './coupons'
import { createFeedback } from './feedback'
import { createHelp } from './help'
import { createDispatch } from './dispatch'
import { createFrames } from './frames'
import { createEditions } from './editions'
import { createExchanges } from './exchanges'
import { createIdentities } from './identities'
import { createLottery } from './draws/index'
import { createVisitors } from './draws/visitors'
import { writeFirstEntries } from './first-entries'
import { createInvitations } from './invitations'
import { createJournal } from './journal'
import { createLevels } from './levels'
import { createLive } from './live'
import { createTime, type Env } from './env'
import { createMessages } from './messages'
import { createMessenger } from './messenger'
import { createNineGrids } from './nine-grids'
import { createNurture } from './nurture'
import { createParcels } from './parcels'
import { createMemberCards } from './member-cards/index'
import { createPartner } from './partner'
import { createRedemptions } from './redemptions'
import { createRedPackets } from './red-packets'
import { createRewards } from './rewards'
import { createRollRooms } from './roll-rooms'
import { createSales } from './sales/index'
import { Posters } from './posters'
import { createProfiles } from './profiles'
import { giveGoodsCoupons } from './goods-coupons'
import { createPurchaseGifts } from './purchase-gifts'
import { createQuiz } from './quiz/index'
import { createPasswords } from './passwords'
import { createNewcomers } from './newcomers'
import { createPeople } from './people'
import { createPhones } from './phones'
import { createPayAccounts } from './pay-accounts'
import { createSettings } from './settings'
import { createSms } from './sms'
import { createShops } from './shops'
import { createStock } from './stock'
import { createTasks } from './tasks'
import { createTrades } from './trades'
import { createTurnover } from './turnover'
import { createTurnoverDraws } from './turnover-draws'
import { Uploads } from './uploads'
import { createVouchers } from './vouchers'

const AGE = 90 * DAY

/** The whole state of the servers, in memory. */
export function createWorld(present: Env) {
  const { env, during } = createTime(present)
  const agenda = createAgenda(env, during)
  const books = createBooks(env)
  const journal = createJournal(env)
  const people = createPeople()
  const phones = createPhones()
  const opened = env.now() - AGE
  const { accounts, visitors } = during({ now: () => opened }, () => {
    const accounts = createAccounts(books, people)
    return { accounts, visitors: createVisitors(accounts) }
  })
  writeFirstEntries(books, during, accounts.all[0], env.now())
  const bank = createBank(env)
  const bankCards = createBankCards(accounts.all[0])
  const coupons = createCoupons(env, people)
  const live = createLive(env, accounts.byToken)
  const parcels = createParcels(env, { agenda })
  const lottery = createLottery(env, { during, accounts, visitors, bank, books, coupons, journal, parcels, people })
  const goods = createCatalogues(env)
  const stock = createStock(env, people)
  const vouchers = createVouchers({ stock, byStyle: goods.byStyle })
  const rewards = createRewards(env, { books, coupons, journal, lottery, people })
  const articles = createArticles(env.now())
  const frames = createFrames(accounts.all[0])
  const tasks = createTasks(env, { books, journal, rewards })
  const sales = createSales(env, { agenda, bank, books, coupons, journal, parcels, people, stock })
  giveGoodsCoupons({ coupons, parcels, sales })
  const invitations = createInvitations(env, { draws: lottery.draws, journal, people, rewards })
  const conversion = createConversion({ accounts: accounts.all, books, people })
  conversion.open()
  const turnover = createTurnover({ bank, lottery, sales })
  return {
    ...env,
    settings: createSettings(),
    payAccounts: createPayAccounts(),
    articles,
    messages: createMessages(
      env,
      articles.filter(({ at }) => at),
    ),
    messenger: createMessenger(),
    accounts,
    people,
    phones,
    agenda,
    books,
    journal,
    addresses: createAddresses(),
    bank,
    bankCards,
    cardPayments: createCardPayments(env, { agenda, bank, cards: bankCards }),
    identities: createIdentities(env, accounts),
    frames,
    levels: createLevels({ accounts, books, frames, parcels, people, rewards, sales }),
    profiles: createProfiles(env, { accounts, books, journal }),
    /** Of the market, which the mall shares. */
    carts: createCarts(),
    partner: createPartner(),
    applications: createApplications(env, { guests: visitors }),
    cashOuts: createCashOuts(env, { books, guests: visitors }),
    coupons,
    editions: createEditions(),
    live,
    goods,
    stock,
    parcels,
    sales,
    dispatch: createDispatch(env, { bank, books, parcels, sales }),
    purchaseGifts: createPurchaseGifts(env, { rewards, sales }),
    claims: createClaims(env, { agenda, parcels, sales, stock }),
    compensations: createCompensations(env, { agenda, books, journal }),
    comments: createComments(env, goods.byId),
    help: createHelp(),
    feedback: createFeedback(env),
    lottery,
    advancements: createAdvancements(env, { ...lottery, ...goods, books, journal, parcels, people, sales, stock }),
    memberCards: createMemberCards(env, {
      ...{ agenda, bank, books, journal, people, rewards },
      guests: visitors,
      collector: accounts.all[0],
    }),
    conversion,
    redemptions: createRedemptions(env, { people, rewards }),
    exchanges: createExchanges(env, { agenda, books, people, coupons, rewards, props: lottery.props, limited: goods.limited }),
    rewards,
    nineGrids: createNineGrids(env, { books, draws: lottery.draws, rewards, stock, byStyle: goods.byStyle }),
    anchors: createAnchors(env, { people, rewards }),
    invitations,
    newcomers: createNewcomers({ accounts, coupons, invitations, people }),
    redPackets: createRedPackets(env, { agenda, people, rewards, sales, stock, byStyle: goods.byStyle }),
    tasks,
    turnoverDraws: createTurnoverDraws(env, { agenda, rewards, turnover }),
    rollRooms: createRollRooms(env, { agenda, people, rewards, guests: visitors }),
    nurture: createNurture(env, { journal, rewards }),
    quiz: createQuiz(env, { agenda, journal, people, rewards, guests: visitors }),
    checkIn: createCheckIn(env, { during, journal, people, rewards, tasks, collector: accounts.all[0], owner: accounts.all[2] }),
    series: lottery.series,
    passwords: createPasswords(env, { accounts, journal, phones }),
    sms: createSms(env, phones),
    shops: createShops(env),
    turnover,
    trades: createTrades(env, { agenda, books }),
    /** Who wants to hear when a series opens, as "account/series". */
    reminders: new Set<string>(),
    /** Where the codes on prints and packages lead, by their token. */
    codes: new Map<string, { path: string; data: object }>([
      ['package', { path: 'plugins/blind_box/lottery/lottery', data: { series_id: 1, box_id: '' } }],
      ...vouchers.all.map((voucher) => [voucher.print, vouchers.pageOf(voucher)] as const),
    ]),
    vouchers,
    uploads: new Uploads(),
    posters: new Posters(),
  }
}

export type World = ReturnType<typeof createWorld>
