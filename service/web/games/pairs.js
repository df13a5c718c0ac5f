/* global stage, offer, add, finish, shuffled */
const PAIRS = 8

const pictures = Array.from({ length: PAIRS }, (_, index) => `figure/pair${index}.png`)

offer({
  seconds: 60,
  pictures,
  begin() {
    const [columns, gap] = [4, 10]
    // Four cards and three gaps must fit both ways, and a card is 1.25 times as high as wide. A
    // stage 360 wide allows 76.5 px, unless its height allows less.
    const width = Math.min((stage.clientWidth - 24 - 3 * gap) / columns, (stage.clientHeight - 30 - 3 * gap) / columns / 1.25)
    const board = document.createElement('div')
    board.style.cssText = `position:absolute;inset:0;display:grid;place-content:center;gap:${gap}px;grid-template:repeat(4,${width * 1.25}px)/repeat(4,${width}px);perspective:900px`
    stage.append(board)

    let [open, found, series] = [[], 0, 0]
    // One side of a card. The back lies at 0 and the face at 180 degrees, each hidden from behind,
    // so turning the button by 180 swaps them.
    const side = (turn, look, content) =>
      `<span style="position:absolute;inset:0;display:grid;place-items:center;border:4px solid #fff;border-radius:14px;overflow:hidden;backface-visibility:hidden;transform:rotateY(${turn}deg);${look}">${content}</span>`
    const back = side(0, 'background:linear-gradient(135deg,#ff8a5c,#ff4f7a);color:#fff;font:900 34px system-ui', '?')
    const turn = ({ element }, degrees) => (element.style.transform = `rotateY(${degrees}deg)`)

    function check() {
      const [one, other] = open
      // Emptied before anything else, so that other cards can be opened again at once.
      open = []
      if (one.picture === other.picture) {
        one.isFound = other.isFound = true
        for (const { element } of [one, other]) element.style.opacity = 0.55
        // Pairs found in a row bring 10, 15, 20 and so on; a miss starts again at 10.
        add(10 + 5 * series++)
        if (++found === PAIRS) {
          // The seconds left on the clock are added before `finish`, which compares the points
          // with the best round.
          add(Math.ceil(document.getElementById('time').textContent))
          finish()
        }
        return
      }
      series = 0
      for (const card of [one, other]) turn(card, 0)
    }

    for (const picture of shuffled([...pictures, ...pictures])) {
      const element = document.createElement('button')
      element.style.cssText =
        'position:relative;border:0;background:none;transform-style:preserve-3d;transition:transform .32s,opacity .3s'
      const face = `<img src="/img/${picture}" style="width:100%;height:100%;object-fit:cover">`
      element.innerHTML = back + side(180, 'background:#fff', face)
      board.append(element)
      const card = { element, picture, isFound: false }
      element.onpointerdown = () => {
        // A second tap on an open card would pair it with itself, and a third card would get lost
        // in `check`, which looks at two.
        if (card.isFound || open.includes(card) || open.length === 2) return
        turn(card, 180)
        open.push(card)
        if (open.length === 2) setTimeout(check, 620)
      }
    }
  },
})
