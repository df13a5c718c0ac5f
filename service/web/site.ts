import type { World } from '../world/index'
import { escape, htmlPage } from './html'

/** The shop's web site, as far as the app leads there: which article is behind which page. */
const articles: Record<string, number> = { 'agreement.html': 32, 'privacy.html': 33, 'wallet.html': 140 }

const STYLE = 'body{max-width:640px;margin:auto;padding:24px;color:#333;font:15px/1.8 system-ui}h1{font-size:20px}'

/** What leads into the app leads nowhere here. */
const withoutWays = (content: string) => content.replace(/<a href="\/(?:pages|plugins)\/[^>]*>(.*?)<\/a>/g, '$1')

export function webSite(world: World, page: string): Response {
  const article = world.articles.find(({ id }) => id === articles[page])
  const { title, content } = article ?? { title: '页面不存在', content: '' }
  return htmlPage(title, STYLE, `<h1>${escape(title)}</h1>${withoutWays(content)}`, article ? 200 : 404)
}
