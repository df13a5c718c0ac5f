/** Every endpoint of the servers, by group. An endpoint's route is its group and its key. */
export const endpoints = {
  app_admin: [
    'admin_series_index', 'all_num', 'all_num_ykL', 'bind_kinds', 'cash', 'cash_apply', 'cash_save',
    'cash_tabs', 'cat', 'cat_destroy', 'cat_edit', 'close_finance', 'delete_all_boxes', 'get_explan',
    'goods', 'goods_cards', 'goods_destroy', 'goods_freight', 'goods_services', 'goods_shipping', 'goods_switch',
    'goods_edit', 'index', 'load_boxes', 'load_boxes_data', 'load_boxes_fore', 'options_series',
    'order_address', 'order_cancel', 'order_detail', 'order_list', 'order_message', 'order_refund', 'order_send',
    'order_waybill', 'pay_type',
    'pay_type_setting_edit', 'pick_link', 'promotion', 'review_detail', 'review_switch', 'search_goods',
    'series_del', 'series_edit', 'table', 'user_log', 'users', 'user_recharge', 'comments', 'comment_edit',
    'setting_edit', 'open_time_edit', 'review_list', 'payment_code_edit',
  ],
  app_api: [
    'apple_app_login', 'apply_bind_account', 'bind_open_id', 'change_pwd', 'code_login', 'log_out',
    'quick_login', 'related_accounts', 'send_code', 'un_bind_account', 'username_login', 'wx_app_login',
  ],
  article: [
    'detail', 'list',
  ],
  balance: [
    'log_detail', 'virtual_index', 'virtual_log_detail', 'virtual_logs',
  ],
  blind_box: [
    'advance_config', 'advance_detail', 'advance_exchange', 'anchor', 'anchor_submit', 'bag_lock', 'banner',
    'be_log', 'be_log_total', 'bigger', 'boxes', 'boxes_range', 'boxes_range_data', 'collect_box',
    'collect_box_list', 'collect_box_no', 'collect_status', 'complete_order', 'compose_config',
    'dong_dong_record', 'express_info', 'find_pre_next_box_id', 'fore_coupon', 'get_ali_auth', 'get_ali_code',
    'get_delivery_detail', 'get_delivery_log', 'get_detail', 'get_ip', 'get_my_valid_prop', 'get_pay_info',
    'get_pray_num', 'get_prop_timing', 'get_recycle_log', 'get_reward', 'get_reward_wx', 'happy_kill_record',
    'identity_card_insert', 'infinite_series', 'join_queue', 'loss_ranking', 'lottery_result',
    'my_compose_list', 'my_gather_list', 'my_gather_log', 'out_original_queue', 'out_queue', 'pack_order',
    'pay_award_log', 'pay_award_rules', 'pay_data_wx', 'pay_log_rank', 'pay_top_record', 'play_ranking',
    'queue_status', 'ranking', 'record', 'recycle', 'review', 'shareImg', 'start_compose', 'start_lock_box',
    'stop_lock_box', 'subscribe_state', 'subscribe_state_cancel', 'tt_ranking', 'use_prop', 'user_coupon',
    'user_info', 'win_loss_box', 'win_loss_lottery_log', 'win_loss_user_log',
  ],
  book: [
    'store_list',
  ],
  card: [
    'confirmOrder', 'createHuifuAccount', 'detail', 'getDougongCity', 'list',
  ],
  check_in: [
    'bind_sign', 'customize', 'get_bind', 'get_config', 'get_supple_sign', 'index', 'sign_in', 'sign_in_day',
    'sign_in_result', 'sign_in_task', 'supple_sign', 'user',
  ],
  coupon: [
    'present_log', 'receive', 'user_coupon_detail',
  ],
  default: [
    'district', 'goods_list', 'qrcode_parameter',
  ],
  disassemble_cards: [
    'advance_list', 'get_advance_bag', 'listCardAwardPool', 'listCardGoodsAlias', 'postageCoupon',
    'probabilityList',
  ],
  ecard: [
    'index',
  ],
  ep: [
    'ep_log',
  ],
  exchange: [
    'exchange_preview', 'exchange_submit',
  ],
  fission: [
    'activity', 'log', 'order_preview', 'order_submit', 'poster', 'purchase', 'setting', 'unite', 'wechat',
  ],
  goods: [
    'addMaterial', 'articleUrl', 'attr', 'detail', 'new_recommend', 'poster', 'remind',
  ],
  index: [
    'anchor_poster', 'buy_data', 'checkIdentityCard', 'config', 'mode', 'new_config', 'status',
  ],
  integral_mall: [
    'buy_balance', 'buy_balance_detail', 'buy_balance_list', 'callback_buy_balance', 'cats', 'detail',
    'goods', 'goods_detail', 'index', 'integral_log_detail', 'integral_mall_detail', 'log', 'order',
    'order_preview', 'order_submit', 'poster', 'poster_config', 'poster_generate', 'send_integral',
    'sure_buy_balance', 'user_send_token',
  ],
  invite_new: [
    'get_rules', 'invite_data', 'invite_detail', 'invite_List', 'invite_poster', 'invite_profit_data',
  ],
  jd: [
    'after_sales_list', 'after_sales_lunch', 'avdance_stuff', 'avdance_stuff_v2', 'balance_pay', 'banner',
    'brand_list', 'cancel_after_sales', 'cancelle_order', 'car_edit', 'card_car_add', 'cart_detail',
    'cart_num', 'change_area', 'check_area_limit_list', 'check_area_time', 'clean_footprint', 'clear_search',
    'delivery_list', 'freight', 'jd_config', 'jd_express', 'jd_footprint', 'Jd_send_out_order_merge',
    'newGoodsList', 'order_list', 'query_afs_enable', 'receipt', 'recommend_list', 'save_advance',
    'search_goods_list', 'search_hot_all', 'send_out_order', 'single_goods_detail', 'tabsList',
    'user_avdance_order', 'user_coupon_jd', 'user_search',
  ],
  market: [
    'card_coupon_place', 'get_article',
  ],
  mch: [
    'cat', 'mch_cat', 'mch_cat_destroy', 'mch_cat_edit', 'order_preview', 'order_submit',
  ],
  member: [
    'index', 'receive',
  ],
  new_integral: [
    'config', 'content', 'convert_balance', 'coupon', 'coupon_order', 'coupon_overdue', 'detail',
    'doExchange', 'exchange', 'exchangeCoupon', 'exchangeLog', 'exchangeSet', 'goodsLog',
    'integral_goods_list', 'kefu', 'level_ist', 'message_index', 'message_read', 'my_message', 'overview',
    'pk_queue', 'qaActivity_finalSubmit', 'qaActivity_index', 'qaActivity_preRank', 'qaActivity_rank',
    'qaActivity_start', 'qaActivity_submit', 'readAll', 'receive', 'round_lastLast_log', 'round_log',
    'round_lottery_log', 'share_coupon', 'switchAccount', 'user_coupon', 'user_coupon_detail', 'version',
  ],
  new_order: [
    'detail', 'getAlipayDetail', 'getAlipayOrder', 'list',
  ],
  new_recharge: [
    'balance', 'balanceList', 'check_quick_bind', 'get_api_version', 'get_config', 'get_jump_info',
    'get_payments', 'pay_data', 'quick_pay_confirm',
  ],
  newHome: [
    'advance_config', 'advance_exchange_log', 'createOrder', 'getRecommendSeries', 'goodsInfoV2',
    'goodsSeries', 'result', 'search', 'tmallTrail', 'userNew', 'wikiCate', 'wikiDetail', 'wikiGoods',
    'wikiSearchWikiGoods',
  ],
  order: [
    'appraise', 'buy_log', 'cancel', 'check_chance', 'city_map', 'clerk_qr_code', 'confirm', 'create_order',
    'delivery', 'detail', 'fd_confirm', 'fd_express', 'flashList', 'get_result', 'list', 'list_pay_data',
    'my_box', 'open_box', 'package', 'pay', 'refund', 'refund_cancel', 'refund_express', 'store_list', 'trail',
    'usable_coupon_list',
  ],
  panicBuying: [
    'detail', 'list', 'order_preview', 'order_submit',
  ],
  passport: [
    'login', 'logout',
  ],
  payment: [
    'quick_pay_result',
  ],
  phone: [
    'binding',
  ],
  pond: [
    'index', 'lottery', 'lottery_pond_all', 'order_preview', 'order_submit', 'poster', 'prize', 'setting',
  ],
  poster: [
    'card', 'card_share', 'coupon', 'coupon_share', 'goods_new',
  ],
  question: [
    'articleList', 'bagCategoryList', 'categoryList', 'checkMonthlyStock', 'detail', 'drawLottery',
    'drawLotteryDetail', 'express', 'extraFore', 'extraForeTiming', 'extraSubscribe', 'getBenefitsList',
    'getCardDetail', 'homeBanner', 'homeBuyData', 'homeGetTc', 'homePlayType', 'homeSeries', 'infinite',
    'infiniteBoxType', 'infiniteNum', 'infiniteSpList', 'jdFreightCalculation', 'jdFreightPrompt', 'list',
    'log', 'log_detail', 'monthlyActivation', 'monthlyAutoSend', 'monthlyClaimBenefits', 'monthlyList',
    'monthlyMessageCount', 'monthlyMessageList', 'monthlyOrderCreate', 'my_hash_key', 'myMonthlyDetail',
    'myMonthlyList', 'submit', 'subscribeCancel', 'update_hash_key', 'wallets',
  ],
  roll: [
    'detail', 'getActivity', 'info', 'join', 'list', 'reward', 'rewardLog', 'timeLine',
  ],
  set_up: [
    'avatar', 'log_off', 'nickname', 'nickname_less_num',
  ],
  share: [
    'get_app_jump',
  ],
  vexo_shopping_market: [
    'add', 'allGoods', 'allTotalNum', 'cate', 'cateGoods', 'cateGoodsList', 'change', 'check',
    'collected_add', 'collected_list', 'collected_remove', 'create', 'detail', 'footprint_clear',
    'footprint_list', 'goods', 'home_clear', 'home_word', 'ip', 'list', 'num', 'oneList', 'order_cancel',
    'order_info', 'order_result', 'other', 're_create', 'received', 'recommend', 'refund_apply',
    'refund_cancel', 'refund_detail', 'refund_express', 'refund_list', 'refund_trail', 'repay_trail', 'rmAll',
    'rmOne', 'searchLog', 'shop_detail', 'shop_list', 'trail',
  ],
  vexoPlay: [
    'article', 'convert_info', 'log', 'logDetail', 'wallets',
  ],
  step: [
    'receive',
  ],
  store: [
    'detail',
  ],
  task: [
    'daily_get_task', 'daily_get_task_all', 'daily_task_detail', 'daily_task_detail_v2', 'daily_task_list',
    'get_nurture',
  ],
  transfer: [
    'cannel_close', 'close_send_bags', 'get_user', 'send_order', 'send_user_bags',
  ],
  upload: [
    'file',
  ],
  user: [
    'address', 'address_default', 'address_destroy', 'apply', 'config', 'edit_info', 'favorite_add',
    'favorite_remove', 'get_user_paytotal', 'getWechat_rechargeType', 'is_new_user', 'list', 'use_frame',
    'user_info', 'user_log', 'userhead_frame_list', 'wechat_district',
  ],
} as const

export type Endpoints = typeof endpoints
export type Group = keyof Endpoints
export type Key<G extends Group> = Endpoints[G][number]

/** "order.pay" */
export type EndpointName = { [G in Group]: `${G}.${Key<G>}` }[Group]

export { newRootGroups } from './new-root-groups'
