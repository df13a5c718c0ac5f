/*
 * Serves the help pages: questions by category, feedback with its log, and the contacts to turn
 * to. Reading questions needs no account, and personOf fills in a guest's picture and an empty
 * name. Feedback is tied to a person: submit checks the text and phone number before storing it
 * under me(), and log and log_detail read it back for that same person.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime } from '../../src/domain/dates'
import type { HelpedPerson } from '../../src/domain/help'
import { isPhoneNumber } from '../../src/domain/people/phone-number'
import { lengthOf } from '../../src/domain/typed'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { refuse } from '../world/refusal'
import { sentPictures } from './sent-pictures'

const SHORTEST = 6
const LONGEST = 300
const MOST_PICTURES = 4
/** Asks for what feedback is about, not questions. */
const FEEDBACK = 1

const personOf = ({ account }: Call): HelpedPerson => ({
  avatar: account?.avatar ?? '/img/avatar/guest.png',
  nickname: account?.nickname ?? '',
})

/** What people ask the shop, and what they tell it. */
export const helpCentre = {
  categoryList(call: Call<{ type?: Value }>) {
    const { categories, subjects } = call.world.help
    // Both kinds of page use this call: type 1 gets the subjects of feedback, any other type the
    // categories of questions.
    return { category: call.number('type') === FEEDBACK ? subjects : categories, user_info: personOf(call) }
  },
  list({ world, number }: Call<{ category_id: Value; page: Value }>) {
    const found = world.help.questions.filter(({ category }) => category === number('category_id'))
    const { rows, pages } = pageOf(found, number('page', 1))
    return { list: rows.map(({ id, title }) => ({ id, title })), pagination: { page_count: pages } }
  },
  detail({ world, number }: Call<{ question_id: Value }>) {
    // An unknown id is refused here, before title and content are taken from it.
    const { title, content } = world.help.questions.find(({ id }) => id === number('question_id')) ?? refuse('问题不存在')
    return { title, content }
  },

  submit(call: Call<{ category_id: Value; content: Value; img_url: Value; mobile: Value }>) {
    const { world, me, number, text: read } = call
    const person = me()
    const [text, mobile] = [read('content'), read('mobile')]
    // A subject that isn't found doesn't stop the feedback; it is kept with an empty name.
    const subject = world.help.subjects.find(({ id }) => id === number('category_id'))?.name ?? ''
    // Both ends are allowed: 6 and 300 pass, 5 and 301 are refused.
    if (lengthOf(text) < SHORTEST || lengthOf(text) > LONGEST) refuse('请输入6到300个字的问题描述')
    // The number may be left out, and is checked only when there is one.
    if (mobile && !isPhoneNumber(mobile)) refuse('手机号校验失败')
    // The pictures are handled last, so a text or number that is refused leaves them untouched.
    world.feedback.give({ person, subject, text, mobile, pictures: sentPictures(call, call.texts('img_url'), MOST_PICTURES) })
    return answer({ msg: '提交成功，感谢您的反馈' })
  },
  log(call: Call<{ page: Value }>) {
    const { world, me, number } = call
    const { rows, pages } = pageOf(world.feedback.of(me()), number('page', 1))
    return {
      list: rows.map(({ id, at, text }) => ({ id, created_at: localDateTime(at), content: text })),
      pagination: { page_count: pages },
      user_info: personOf(call),
    }
  },
  log_detail(call: Call<{ log_id: Value }>) {
    // The person goes along with the id, so the entry is looked up as this person's own.
    const { subject, text, pictures, mobile } = call.world.feedback.own(call.me(), call.number('log_id'))
    return { user_info: personOf(call), detail: { category_name: subject, content: text, img_url: pictures, mobile } }
  },
} satisfies Handlers

/** Whom to ask. */
export const kefu = ({ world }: Call) =>
  world.help.contacts.map(({ name, wechat_no }) => ({ name, wechat_no, qrcode: `/img/contact/${wechat_no}.png` }))
