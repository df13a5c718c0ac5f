/*
 * Builds each part of the world once and hands it the others that it works with, then returns them
 * as one object. Parts don't look each other up: whatever two of them share, such as accounts,
 * books, people or stock, is the same instance passed to both, so a change made through one is
 * seen by the other. The constants stand in order of need, since a part can only be passed on once
 * it exists. Before the object is returned, some starting state is written and some parts are tied
 * together by callbacks.
 */
import { DAY } from '../../src/domain/dates'
import type { QueryInput } from '../../src/kit/query'
import { createAgenda } from './agenda'
import { createBooks } from './books'
import { createAnchors } from './campaigns/anchors'
import { createCheckIn } from './campaigns/check-in'
import { createCodes } from './campaigns/codes'
import { createCompensations } from './campaigns/compensations'
import { createInvitations } from './campaigns/invitations'
import { createMemberCards } from './campaigns/member-cards/index'
import { createNineGrids } from './campaigns/nine-grids'
import { createNurture } from './campaigns/nurture'
import { createOffers } from './campaigns/offers'
import { createPurchaseGifts } from './campaigns/purchase-gifts'
import { createQuiz } from './campaigns/quiz/index'
import { createRedPackets } from './campaigns/red-packets'
import { createRollRooms } from './campaigns/roll-rooms'
import { createTasks } from './campaigns/tasks'
import { createTurnoverDraws } from './campaigns/turnover-draws'
import { createVouchers } from './campaigns/vouchers'
import { createAdvancements } from './draws/advancements'
import { createLottery } from './draws/index'
import { createLive } from './draws/live'
import { createReminders } from './draws/reminders'
import { createEditions } from './editions'
import { createEndings } from './endings'
import { createTime, type Env } from './env'
import { createCarts } from './goods/carts'
import { createCatalogues } from './goods/catalogues'
import { createComments } from './goods/comments'
import { createPartner } from './goods/partner'
import { createStock } from './goods/stock'
import { createJournal } from './journal'
import { createBank } from './money/bank'
import { createBankCards } from './money/bank-cards'
import { createCardPayments } from './money/card-payments'
import { createCashOuts } from './money/cash-outs'
import { createConversion } from './money/conversion'
import { writeFirstEntries } from './money/first-entries'
import { createPayAccounts } from './money/pay-accounts'
import { createTrades } from './money/trades'
import { createTurnover } from './money/turnover'
import { createApplications } from './owner/applications'
import { createArticles } from './owner/articles'
import { createFeedback } from './owner/feedback'
import { createHelp } from './owner/help'
import { Posters } from './owner/posters'
import { createSettings } from './owner/settings'
import { createShops } from './owner/shops'
import { createAddresses } from './parcels/addresses'
import { createDispatch } from './parcels/dispatch'
import { createParcels } from './parcels/parcels'
import { createAccounts } from './people/accounts'
import { createCrowd } from './people/crowd'
import { createFrames } from './people/frames'
import { createIdentities } from './people/identities'
import { createLevels } from './people/levels'
import { createMessages } from './people/messages'
import { createMessenger } from './people/messenger'
import { createNewcomers } from './people/newcomers'
import { createPasswords } from './people/passwords'
import { createPeople } from './people/people'
import { createPhones } from './people/phones'
import { createProfiles } from './people/profiles'
import { createSms } from './people/sms'
import { Uploads } from './people/uploads'
import { createReceipts } from './receipts'
import { createRewards } from './rewards'
import { createClaims } from './sales/claims'
import { createCoupons } from './sales/coupons'
import { giveGoodsCoupons } from './sales/goods-coupons'
import { createSales } from './sales/index'

/**
 * How far back the accounts and the crowd begin, counted from the moment at which the world is
 * made.
 */
const AGE = 90 * DAY

/** The whole state of the servers, in memory. */
export function createWorld(present: Env) {
  // From here on the parts get this env and not the one that was passed in. It comes from the same
  // call as during, which runs work under another clock, so a part that kept the original would
  // not belong to that arrangement.
  const { env, during } = createTime(present)
  const agenda = createAgenda(env, during)
  const books = createBooks(env)
  const journal = createJournal(env)
  // One register for everybody: stock, coupons, sales and the campaigns have to agree on which
  // accounts belong to one person, for instance when a limit counts orders over all of them.
  const people = createPeople()
  // Passwords and text messages both work on this one, so it is made here and not inside either.
  const phones = createPhones()
  // Read once and then fixed. Were it computed inside the clock below, it would move along with
  // the present.
  const opened = env.now() - AGE
  // Accounts and crowd are made under a clock that stands still 90 days ago. The callback returns
  // them because they are needed outside it, and everything after this block runs in the present
  // again.
  const { accounts, crowd } = during({ now: () => opened }, () => {
    const accounts = createAccounts(books, people)
    return { accounts, crowd: createCrowd(accounts) }
  })
  // Needs the accounts, and their order matters: the first one is also given the bank cards and
  // frames and is the collector of the member cards and the check-in, while the third is the owner
  // there. Putting another account in front would move all of that to somebody else.
  writeFirstEntries(books, during, accounts.all[0], env.now())
  const receipts = createReceipts()
  const bank = createBank(env, receipts)
  const bankCards = createBankCards(env, accounts.all[0])
  const coupons = createCoupons(env, people)
  // The method is handed over on its own, without its object, so it must work without this.
  agenda.monthly(coupons.beginMonth)
  const live = createLive(env, accounts.byToken)
  const addresses = createAddresses()
  const parcels = createParcels(env, { addresses, agenda })
  // Made before the lottery and the catalogues, which both receive it. The rules about lost
  // coupons are added further down, to this same instance.
  const endings = createEndings()
  // Only the lottery takes this bundle. It can't hold goods, stock, rewards or sales, which are
  // made later.
  const neighbours = { agenda, during, accounts, crowd, bank, books, coupons, endings, journal, parcels, people, receipts }
  const lottery = createLottery(env, neighbours)
  const goods = createCatalogues(env, agenda, endings)
  const shops = createShops(env)
  // The callback ties stock to the shops without stock knowing of them. Points goods are looked up
  // only when the mall has none of that id, and goods found in neither are never refused because a
  // shop is closed. Stock is passed around whole, as its closeFor calls giveBack through this.
  const stock = createStock(env, people, ({ id }) => {
    if (goods.mall.byId(id) ?? goods.points.byId(id)) shops.checkOpen()
  })
  const vouchers = createVouchers({ stock, byStyle: goods.byStyle })
  // Comes after the lottery, which it needs, and before tasks, invitations and the many campaigns
  // that receive it.
  const rewards = createRewards(env, { books, coupons, journal, lottery, people })
  // Kept in a constant because the messages are made from it too, though only from those articles
  // that have a time.
  const articles = createArticles(env.now())
  const frames = createFrames(accounts.all[0])
  const tasks = createTasks(env, { accounts, agenda, books, journal, people, rewards })
  const payAccounts = createPayAccounts()
  // Has to follow stock, parcels and the pay accounts. Much of what comes later takes it in turn:
  // goods coupons, turnover, dispatch, claims and others.
  const sales = createSales(env, { agenda, bank, books, coupons, journal, parcels, payAccounts, people, receipts, stock })
  giveGoodsCoupons({ coupons, sales })
  // Registers the same rule for both kinds. The outer function only takes the id and returns
  // another, so no coupon is lost until that second one is called.
  for (const kind of ['category', 'goods'] as const)
    endings.keep(kind, ({ id }) => () => {
      // The key joins kind and id, as in category/7 or goods/7, so that equal ids of a category
      // and a goods stay apart. It must be spelled the same way wherever coupons are tied to
      // either.
      coupons.lose(`${kind}/${id}`)
    })
  // Takes the draws out of the lottery, and is a constant since the newcomers below need it as
  // well.
  const invitations = createInvitations(env, { agenda, draws: lottery.draws, journal, people, rewards })
  const uploads = new Uploads(people, accounts)
  const conversion = createConversion({ accounts: accounts.all, books, people })
  // Called once, after the accounts and their first entries are there and before anybody gets hold
  // of the world.
  conversion.open()
  const turnover = createTurnover({ bank, lottery, sales })
  // Parts made directly in this object can't be handed to another part: one that is needed twice
  // has to become a constant above. The spread copies what env holds, so the world can tell the
  // time itself, but replacing its clock later would not reach the parts, which keep env. The
  // codes on prints map to functions, so the first series is looked up when a code is opened and
  // not now.
  return {
    ...env,
    settings: createSettings(),
    payAccounts,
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
    endings,
    books,
    journal,
    receipts,
    addresses,
    bank,
    bankCards,
    cardPayments: createCardPayments(env, { agenda, bank, cards: bankCards }),
    identities: createIdentities(env, accounts),
    frames,
    levels: createLevels({ accounts, books, frames, people, rewards }),
    profiles: createProfiles(env, { accounts, books, journal, uploads }),
    /** Of the market, which the mall shares. */
    carts: createCarts(),
    partner: createPartner(),
    applications: createApplications(env, { crowd }),
    cashOuts: createCashOuts(env, { books, crowd }),
    coupons,
    editions: createEditions(),
    live,
    goods,
    stock,
    parcels,
    sales,
    dispatch: createDispatch(env, { bank, books, parcels, receipts, sales }),
    purchaseGifts: createPurchaseGifts(env, { books, coupons, rewards, sales }),
    claims: createClaims(env, { agenda, parcels, people, sales, stock }),
    compensations: createCompensations(env, { agenda, books, journal, people }),
    comments: createComments(env, goods.byId),
    help: createHelp(),
    feedback: createFeedback(env),
    lottery,
    advancements: createAdvancements(env, { ...lottery, ...goods, books, journal, parcels, people, sales, stock }),
    memberCards: createMemberCards(env, {
      agenda,
      bank,
      books,
      journal,
      people,
      receipts,
      rewards,
      crowd,
      collector: accounts.all[0],
    }),
    conversion,
    codes: createCodes(env, { people, rewards }),
    offers: createOffers(env, { agenda, books, people, coupons, rewards, props: lottery.props, limited: goods.limited }),
    rewards,
    nineGrids: createNineGrids(env, {
      agenda,
      books,
      draws: lottery.draws,
      endings,
      people,
      rewards,
      stock,
      byStyle: goods.byStyle,
    }),
    anchors: createAnchors(env, { people, rewards }),
    invitations,
    newcomers: createNewcomers({ accounts, coupons, invitations, journal, people, sales }),
    redPackets: createRedPackets(env, { agenda, endings, people, rewards, sales, stock, byStyle: goods.byStyle }),
    tasks,
    turnoverDraws: createTurnoverDraws(env, { agenda, during, journal, people, rewards, crowd }),
    rollRooms: createRollRooms(env, { agenda, people, rewards, crowd }),
    nurture: createNurture(env, { journal, people, rewards }),
    quiz: createQuiz(env, { agenda, journal, people, rewards, crowd }),
    checkIn: createCheckIn(env, {
      agenda,
      during,
      journal,
      people,
      rewards,
      tasks,
      collector: accounts.all[0],
      owner: accounts.all[2],
    }),
    series: lottery.series,
    passwords: createPasswords(env, { accounts, journal, phones }),
    sms: createSms(env, { phones }),
    shops,
    turnover,
    trades: createTrades(env, { agenda, books }),
    reminders: createReminders(),
    /** Where the codes on prints and packages lead, by their token. */
    prints: new Map<string, () => { path: string; data: QueryInput }>([
      ['package', () => ({ path: 'plugins/blind_box/lottery/lottery', data: { series_id: lottery.series[0]?.id, box_id: '' } })],
      ...vouchers.all.map((voucher) => [voucher.print, () => vouchers.pageOf(voucher)] as const),
    ]),
    vouchers,
    uploads,
    posters: new Posters(),
  }
}

/**
 * Derived from what is returned, so a part added there belongs to the type at once and needs no
 * second declaration.
 */
export type World = ReturnType<typeof createWorld>
