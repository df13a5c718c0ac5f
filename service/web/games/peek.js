/* global stage, offer, add, sprite, pick */
const HOLES = 9
const friends = Array.from({ length: 6 }, (_, index) => `figure/peek${index}.png?bg=none`)
const GHOST = 'reward/lock.png'

offer({
  seconds: 40,
  pictures: [...friends, GHOST],
  begin() {
    const side = Math.min(stage.clientWidth - 24, stage.clientHeight - 40)
    const board = document.createElement('div')
    board.style.cssText = `position:absolute;inset:0;margin:auto;width:${side}px;height:${side}px;display:grid;gap:12px;grid:repeat(3,1fr)/repeat(3,1fr)`
    stage.append(board)

    const holes = Array.from({ length: HOLES }, () => {
      const hole = document.createElement('button')
      hole.style.cssText =
        'position:relative;overflow:hidden;border:0;border-radius:24px;background:radial-gradient(ellipse 62% 26% at 50% 96%,#0b4a38 97%,#ffffff38)'
      board.append(hole)
      const image = sprite(friends[0])
      image.style.cssText = 'position:absolute;inset:10% 5% 0;width:90%;height:90%;object-fit:contain'
      image.style.transform = 'translateY(110%)'
      // `sprite` has put the picture on the stage; appending it here moves it into the hole, whose
      // hidden overflow conceals it while it is down.
      hole.append(image)
      // `until` is the time in the round at which the figure hides again, and 0 means that nobody
      // is up.
      return { hole, image, until: 0, isGhost: false }
    })
    for (const entry of holes)
      entry.hole.onpointerdown = () => {
        // `hide` sets `until` to 0 at once, so a second tap on the same figure scores nothing,
        // even while it is still sinking.
        if (!entry.until) return
        add(entry.isGhost ? -5 : 2)
        entry.hole.animate([{ background: entry.isGhost ? '#ff5a5a' : '#ffe27a' }, {}], 260)
        hide(entry)
      }

    const move = ({ image }, from, to) =>
      image.animate([{ transform: `translateY(${from})` }, { transform: `translateY(${to})` }], {
        duration: 170,
        easing: 'ease-out',
        fill: 'forwards',
      })
    function hide(entry) {
      entry.until = 0
      move(entry, '0', '110%')
    }
    function show(entry, until) {
      // One figure in five is the lock, which costs 5 points when tapped.
      entry.isGhost = Math.random() < 0.2
      entry.image.src = `/img/${entry.isGhost ? GHOST : pick(friends)}`
      entry.until = until
      move(entry, '110%', '0')
    }

    let next = 0.4
    return (_, time) => {
      // Hiding comes first, so that a hole whose time is over is free again for the choice below.
      for (const entry of holes) if (entry.until && time > entry.until) hide(entry)
      if (time < next) return
      const free = holes.filter(({ until }) => !until)
      // A figure stays for 1.25 s at the start and about 0.69 s near the end at 40 s.
      if (free.length) show(pick(free), time + 1.25 - time * 0.014)
      // The gap between figures shrinks from 0.62 s to 0.3 s. It starts anew even when no hole was
      // free.
      next = time + 0.62 - time * 0.008
    }
  },
})
