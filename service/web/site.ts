import type { World } from '../world/index'

/** The shop's web site, as far as the app leads there: which article is behind which page. */
const articles: Record<string, number> = { 'agreement.html': 32, 'privacy.html': 33, 'wallet.html': 140 }

export function webSite(world: World, page: string): Response {
  const article = world.articles.find(({ id }) => id === articles[page])
  const { title, content } = article ?? { title: '页面不存在', content: '' }
  const text = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>body{max-width:640px;margin:auto;padding:24px;color:#333;font:15px/1.8 system-ui}h1{font-size:20px}</style>
<h1>${title}</h1>${content}`
  return new Response(text, { status: article ? 200 : 404, headers: { 'Content-Type': 'text/html; charset=utf-8' } })
}
