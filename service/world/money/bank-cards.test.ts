/*
 * Binds bank cards in the shop's world and checks that numbers with the same last four digits stay
 * apart, while one number given twice is refused.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'
import { districts } from '../parcels/districts'

test('cards that end alike are two cards', () => {
  const { world, me } = openShop()
  const [home] = districts
  const bind = (number: string) => {
    const owner = {
      name: me.realName,
      idNumber: me.cardNo,
      mobile: me.mobile,
      province: Number(home.id),
      city: Number(home.list![0].id),
    }
    world.bankCards.bind(me, { ...owner, validFrom: '20200101', number })
  }
  // Both begin with 6217 too, so bank and tail are equal and only `mark` differs.
  bind('6217000010001234')
  bind('6217000020001234')
  expect(() => bind('6217000010001234')).toThrow('该银行卡已绑定')
  expect(world.bankCards.of(me).filter(({ tail }) => tail === '1234')).toHaveLength(2)
})
