'use strict'
/*
 * What every game stands on: the stage, the points, the time, and the cover before and after a round.
 * A game calls `offer` with how a round begins; it may return what happens at each frame.
 */
{
  const byId = (id) => document.getElementById(id)
  const stage = byId('stage')
  let points = 0
  let best = 0
  let left = 0
  let running = 0

  const pick = (list) => list[Math.floor(Math.random() * list.length)]

  function shuffled(list) {
    const rest = [...list]
    return list.map(() => rest.splice(Math.floor(Math.random() * rest.length), 1)[0])
  }

  /** A picture of the shop on the stage. */
  function sprite(picture, className = '') {
    const image = Object.assign(new Image(), { src: `/img/${picture}`, className, alt: '', draggable: false })
    stage.append(image)
    return image
  }

  function add(amount) {
    points = Math.max(0, points + amount)
    byId('points').textContent = points
    byId('points').animate([{ transform: 'scale(1.5)' }, {}], 200)
  }

  /** Whoever taps fast until the end has not asked for another round. */
  function rest() {
    byId('play').disabled = true
    setTimeout(() => (byId('play').disabled = false), 1000)
  }

  function finish() {
    running = 0
    best = Math.max(best, points)
    byId('result').textContent = `本局${points}分 · 最高${best}分`
    byId('play').textContent = '再玩一次'
    byId('cover').hidden = false
    rest()
  }

  /** Whatever a game shows is here before its time runs. A picture that got lost stops nobody. */
  const arrive = (pictures) =>
    Promise.all(
      pictures.map((picture) =>
        Object.assign(new Image(), { src: `/img/${picture}` })
          .decode()
          .catch(() => {}),
      ),
    )

  function offer({ seconds = Infinity, pictures = [], begin }) {
    byId('clock').hidden = seconds === Infinity
    const arrived = arrive(pictures)
    byId('play').onclick = async () => {
      byId('play').disabled = true
      await arrived
      byId('play').disabled = false
      stage.replaceChildren()
      points = 0
      add(0)
      left = seconds
      byId('cover').hidden = true
      const round = ++offer.rounds
      running = round
      const step = begin() ?? (() => {})
      let before = performance.now()
      requestAnimationFrame(function draw(now) {
        if (running !== round) return
        // Whoever looks away for a while loses nothing.
        const passed = Math.min(now - before, 50) / 1000
        before = now
        left -= passed
        byId('time').textContent = Math.max(0, Math.ceil(left))
        if (left <= 0) return finish()
        step(passed, seconds - left)
        requestAnimationFrame(draw)
      })
    }
  }
  offer.rounds = 0

  Object.assign(globalThis, { stage, add, finish, offer, pick, shuffled, sprite })
}
