/* global stage, offer, add, finish, pick */
const SIDE = 4
const colours = [
  '#fff4dc',
  '#ffe3b8',
  '#ffc9a0',
  '#ffa98f',
  '#ff8f9f',
  '#f583c0',
  '#c78bf0',
  '#8f9bff',
  '#6fc3f5',
  '#6fdcc0',
  '#ffd84d',
]
const moves = { left: [0, -1], right: [0, 1], up: [-1, 0], down: [1, 0] }

const figure = (level) => `figure/merge${level}.png?bg=none`

// Without `seconds` the kit hides the clock and the time never runs out, so a round ends by the
// call of `finish` below.
offer({
  pictures: [1, 2, 3].map(figure),
  begin() {
    const side = Math.min(stage.clientWidth - 24, stage.clientHeight - 40)
    const cell = side / SIDE
    const board = document.createElement('div')
    board.style.cssText = `position:absolute;inset:0;margin:auto;width:${side}px;height:${side}px;border-radius:20px;background:#0000002e`
    stage.append(board)
    /** The tiles by their place, row by row. */
    let tiles = Array(SIDE * SIDE).fill(null)

    // Places count row by row: place 6 is column 2 of row 1. The transition set in `grow` turns
    // the new transform into a slide.
    function put(tile, place) {
      tile.element.style.transform = `translate(${(place % SIDE) * cell}px, ${Math.floor(place / SIDE) * cell}px)`
    }
    function dress(tile) {
      tile.element.firstChild.style.background = colours[(tile.level - 1) % colours.length]
      tile.element.querySelector('img').src = `/img/${figure(tile.level)}`
      tile.element.querySelector('b').textContent = tile.level
    }
    // Needs at least one free place. A slide that changed the board leaves one, since tiles either
    // moved into a gap or two became one.
    function grow() {
      const free = tiles.flatMap((tile, place) => (tile ? [] : [place]))
      const place = pick(free)
      const element = document.createElement('div')
      element.style.cssText = `position:absolute;width:${cell}px;height:${cell}px;padding:5px;transition:transform .13s ease-out`
      element.innerHTML =
        '<div style="position:relative;height:100%;border-radius:14px"><img style="width:100%;height:100%"><b style="position:absolute;right:7px;bottom:2px;color:#7a3a5a">1</b></div>'
      board.append(element)
      const tile = { element, level: Math.random() < 0.85 ? 1 : 2 }
      tiles[place] = tile
      dress(tile)
      put(tile, place)
      element.firstChild.animate([{ transform: 'scale(0)' }, { transform: 'scale(1)' }], { duration: 180, easing: 'ease-out' })
    }

    /** The places of each line, from the side towards which the tiles move. */
    function lines([down, right]) {
      return Array.from({ length: SIDE }, (_, line) =>
        Array.from({ length: SIDE }, (_, step) => {
          const along = down + right > 0 ? SIDE - 1 - step : step
          return down ? along * SIDE + line : line * SIDE + along
        }),
      )
    }
    function slide(direction) {
      const next = Array(SIDE * SIDE).fill(null)
      const grown = []
      for (const places of lines(moves[direction])) {
        let [filled, last] = [0, null]
        for (const tile of places.map((place) => tiles[place]).filter(Boolean)) {
          // A tile takes in one other per move at most. Levels rise only after all lines are done,
          // so `grown` has to tell which tiles are used up: 1 1 1 1 becomes 2 2, not 3.
          if (last?.level === tile.level && !grown.includes(last)) {
            grown.push(last)
            // The absorbed tile slides onto its partner's place, the last one filled, and is left
            // out of `next`. Its element goes after 130 ms, when the slide is over.
            put(tile, places[filled - 1])
            setTimeout(() => tile.element.remove(), 130)
          } else {
            next[places[filled]] = last = tile
            put(tile, places[filled++])
          }
        }
      }
      // Compares the tiles themselves, not their levels. A merge shows here too, because the
      // absorbed tile is missing from its old place.
      const hasMoved = next.some((tile, place) => tile !== tiles[place])
      tiles = next
      for (const tile of grown) {
        tile.level++
        // The level has already risen: two tiles of level 1 make one of level 2, worth 4 points.
        add(2 ** tile.level)
        // The level counts at once for the next move; only the new look waits until the other tile
        // has nearly arrived.
        setTimeout(() => dress(tile), 110)
        tile.element.firstChild.animate([{}, { transform: 'scale(1.18)' }, {}], { duration: 220, delay: 100 })
      }
      return hasMoved
    }
    const isStuck = () =>
      tiles.every((tile, place) => {
        // In the last column there is no right neighbour, or place 3 would be compared with place
        // 4 in the next row. An empty place makes `every` fail, so the board isn't stuck.
        const [right, below] = [place % SIDE < SIDE - 1 ? tiles[place + 1] : undefined, tiles[place + SIDE]]
        return tile && right?.level !== tile.level && below?.level !== tile.level
      })
    function move(direction) {
      // A move that changes nothing brings no new tile. The check for the end follows `grow`, as
      // the new tile may fill the last gap.
      if (!slide(direction)) return
      grow()
      if (isStuck()) setTimeout(finish, 500)
    }

    let start
    stage.onpointerdown = ({ clientX, clientY }) => (start = [clientX, clientY])
    stage.onpointermove = ({ clientX, clientY }) => {
      if (!start) return
      const [x, y] = [clientX - start[0], clientY - start[1]]
      if (Math.max(Math.abs(x), Math.abs(y)) < 28) return
      // Forgetting the start allows one move per touch, however far the finger goes on.
      start = undefined
      if (Math.abs(x) > Math.abs(y)) move(x > 0 ? 'right' : 'left')
      else move(y > 0 ? 'down' : 'up')
    }
    stage.onpointerup = () => (start = undefined)
    // Assigned rather than added as a listener, so a new round replaces the handler of the one
    // before, whose board is gone.
    document.onkeydown = ({ key }) => {
      const direction = key.replace('Arrow', '').toLowerCase()
      if (Object.hasOwn(moves, direction)) move(direction)
    }
    grow()
    grow()
  },
})
