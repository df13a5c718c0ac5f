/*
 * Answers the home page's banner request from a fixed list and the monthly send with null, and
 * takes in the series list handlers so that all of them are reached under one group.
 */
import type { Handlers } from '../handler'
import { seriesLists } from './draws/lists'

const banners = [
  { pic_url: '/img/banner/spring.png', open_type: 'navigate', page_url: '/pages/index/index' },
  {
    pic_url: '/img/banner/newcomer.png',
    open_type: 'navigate',
    page_url: '/plugins/blind_box/lottery/lottery?series_id=1&box_id=',
  },
  { pic_url: '/img/banner/cards.png', open_type: 'navigate', page_url: '/plugins/home/calendarPage/calendarPage' },
  { pic_url: '/img/banner/party.png', open_type: 'jump', page_url: '' },
  { pic_url: '/img/banner/badges.png', open_type: 'goods', page_url: 'jump goods' },
  { pic_url: '/img/banner/friends.png', open_type: 'share', page_url: '' },
]

/**
 * Members written after the spread replace those of the same name in seriesLists.
 */
export const question = {
  ...seriesLists,
  homeBanner: () => ({ blind_box_banner_list: banners }),
  monthlyAutoSend: () => null,
} satisfies Handlers<'question'>
