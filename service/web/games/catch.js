/* global stage, offer, add, sprite, pick */
const SIZE = 58
const CATCHER = 'figure/catcher.png?bg=none'
/**
 * The points picture stands in the list twice, so `pick` takes it two times in six and each other
 * thing one time in six.
 */
const things = [
  { picture: 'reward/points.png', worth: 1 },
  { picture: 'reward/points.png', worth: 1 },
  { picture: 'reward/beans.png', worth: 2 },
  { picture: 'reward/coupon.png', worth: 3 },
  { picture: 'reward/goods.png', worth: 5 },
  { picture: 'reward/lock.png', worth: -5 },
]

offer({
  seconds: 45,
  pictures: [CATCHER, ...things.map(({ picture }) => picture)],
  begin() {
    const { clientWidth: width, clientHeight: height } = stage
    const catcher = sprite(CATCHER)
    catcher.style.cssText = 'position:absolute;bottom:0;left:-70px;width:140px;height:140px'
    // Where the catcher is, where the finger wants it, and the seconds until the next drop. The
    // wait of 0 makes the first frame drop something.
    let [at, wanted, wait] = [width / 2, width / 2, 0]
    const falling = new Set()
    stage.onpointerdown = stage.onpointermove = ({ clientX }) => (wanted = clientX)

    function drop(time) {
      // `x` is the middle of the thing, so half a size is kept free at both edges: on a stage 360
      // wide it lies between 29 and 331.
      const thing = { ...pick(things), x: SIZE / 2 + Math.random() * (width - SIZE), y: -SIZE, turn: Math.random() * 360 }
      thing.speed = 150 + time * 5 + Math.random() * 90
      thing.image = sprite(thing.picture)
      thing.image.style.cssText = `position:absolute;top:${-SIZE / 2}px;left:${-SIZE / 2}px;width:${SIZE}px;will-change:transform`
      falling.add(thing)
    }
    function tell({ worth, x }) {
      const word = document.createElement('b')
      word.textContent = worth > 0 ? `+${worth}` : worth
      word.style.cssText = `position:absolute;bottom:130px;left:${x - 14}px;font-size:26px;color:${worth > 0 ? '#fff3a0' : '#ff9a9a'}`
      stage.append(word)
      word.animate([{}, { transform: 'translateY(-70px)', opacity: 0 }], 700).onfinish = () => word.remove()
    }

    return (passed, time) => {
      // Each frame covers a share of the remaining way, about 23% at 60 frames a second. The cap
      // at 1 keeps the catcher from overshooting the finger.
      at += (wanted - at) * Math.min(1, passed * 14)
      catcher.style.transform = `translateX(${at}px) rotate(${(wanted - at) / 12}deg)`
      wait -= passed
      if (wait <= 0) {
        drop(time)
        // Drops come closer together as the round goes on: 0.62 s apart at the start, 0.26 s at 45
        // s.
        wait = 0.62 - time * 0.008
      }
      for (const thing of falling) {
        thing.y += thing.speed * passed
        thing.turn += 60 * passed
        thing.image.style.transform = `translate(${thing.x}px, ${thing.y}px) rotate(${thing.turn}deg)`
        // A thing counts only while its middle is in a band 50 to 125 px above the bottom; once
        // below that it falls past and is removed off the stage.
        const isCaught = Math.abs(thing.x - at) < 58 && thing.y > height - 125 && thing.y < height - 50
        if (isCaught) {
          add(thing.worth)
          tell(thing)
        }
        if (isCaught || thing.y > height + SIZE) {
          thing.image.remove()
          falling.delete(thing)
        }
      }
    }
  },
})
