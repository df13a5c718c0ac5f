/*
 * Draws what tells one species' head from another: the shapes that stand out from it, the patches
 * on its skin and its nose. Each of the three functions is a switch over the species that returns
 * SVG markup, mixing the caller's colours with fixed ones. They share the head's coordinates, with
 * y growing downward, so their numbers must agree with each other and with the eyes and mouths of
 * the face. Later shapes in a string cover earlier ones, so the order of the pieces is their
 * stacking order. An empty string means that nothing is drawn.
 */
import { shade, tint } from '../colour'
import { type Canvas, circle, ellipse, line, path, rect, star } from '../svg'
import type { Species } from './look'

/**
 * Ears, horns and the like, in the coordinates of a head: its middle is 0,0, it reaches 94 to each side and
 * 78 up and down. They are drawn before the head, which hides their roots.
 */
export function ears(canvas: Canvas, species: Species, fur: string, inner: string): string {
  // A paint from the canvas and a plain colour string can both serve as a fill, so the cases below
  // mix the two freely.
  const coat = canvas.vinyl(fur)
  const dark = canvas.vinyl('#4a4352')
  // There is no default here, unlike in the other two switches. A new species needs a case of its
  // own, even if that case draws nothing.
  switch (species) {
    case 'cat':
    case 'tiger':
      // Just the ear at positive x is written out, and mirrored supplies its partner. Its root
      // runs from 22,-64 to 88,-24, which lies within the head's reach of 94 by 78, so the head
      // covers the closing edge.
      return canvas.mirrored(
        path('M22-64C34-96 58-118 72-114S92-62 88-24Z', coat) + path('M44-72C52-92 64-102 70-98S80-64 78-48Z', inner),
      )
    case 'fox':
      return canvas.mirrored(
        path('M18-62C34-104 70-134 82-128S98-58 90-20Z', coat) +
          path('M62-121C72-132 82-132 85-122Q90-106 92-88Q76-98 62-121Z', dark) +
          path('M48-70Q64-98 74-96T80-46Z', inner),
      )
    case 'bunny':
      return canvas.mirrored(
        path('M14-66C4-124 16-152 34-152S66-116 56-56Z', coat) + path('M25-74C20-118 24-138 35-138S54-110 46-66Z', inner),
      )
    case 'lop':
      // These ears hang instead of standing: they start at 30,-62, swing out to about 120 and come
      // down past y 40, well below the eyes at y 14.
      return canvas.mirrored(
        path('M30-62C60-104 112-84 118-26C122 14 108 44 94 42S82-10 62-44Z', coat) +
          path('M76-60C100-56 110-20 108 8Q104 30 98 26C94-4 92-36 76-60Z', inner),
      )
    case 'bear':
    case 'panda':
      // Bear and panda share one shape and differ only in paint. The panda takes fixed dark
      // colours, so its ears stay dark whatever fur and inner are.
      return canvas.mirrored(
        circle(64, -62, 29, species === 'panda' ? dark : coat) + circle(66, -62, 16, species === 'panda' ? '#6d6478' : inner),
      )
    case 'mouse':
      return canvas.mirrored(circle(74, -70, 40, coat) + circle(76, -70, 27, inner))
    case 'koala':
      return canvas.mirrored(circle(94, -36, 36, coat) + ellipse(96, -32, 21, 23, inner))
    case 'dog':
      // One piece without an inner part. It takes a shade of the fur because the plain coat would
      // not stand out from a head of the same colour.
      return canvas.mirrored(path('M42-72C84-94 124-50 118 6C116 34 92 38 86 8S66-42 42-72Z', canvas.vinyl(shade(fur, 0.3))))
    case 'sheep':
      // The ear turns by 22 degrees around its own middle, 102,0; without that point it would
      // swing around 0,0. The horn is a stroke 17 wide with a paler one of 6 on top as its
      // highlight.
      return canvas.mirrored(
        ellipse(102, 0, 26, 14, coat, 'transform="rotate(22 102 0)"') +
          line('M66-50C104-78 122-34 98-26Q84-24 86-40', shade('#e8c48a', 0.1), 17) +
          line('M66-52C102-78 118-38 98-30', '#f5dcae', 6),
      )
    case 'dragon':
      // The horns and side frills come in pairs. The crest is already symmetric about x 0, so it
      // stays outside mirrored and is drawn once.
      return (
        canvas.mirrored(
          path('M38-66C42-98 60-108 72-110Q64-88 74-52Z', canvas.vinyl('#ffe3a3')) +
            path('M84-30C108-54 124-46 128-40Q118-30 122-20Q110-14 110-2L88 4Z', inner),
        ) + path('M-16-72Q-12-98 0-104Q12-98 16-72Z', inner)
      )
    case 'unicorn':
      // The horn narrows from 15 on each side at y -70 to a point at y -142. At y -92 that leaves
      // 15 * 50 / 72, about 10, which is why the lower band reaches 9 to each side and the upper
      // one only 6.
      return (
        canvas.mirrored(path('M44-66C52-98 72-106 80-100S86-62 82-40Z', coat) + path('M58-70Q66-90 74-90T76-56Z', inner)) +
        path(
          'M-15-70L0-142L15-70Z',
          canvas.fade(['#fff0b0', '#f5b53f']),
          'stroke="#f7cf6a" stroke-width="4" stroke-linejoin="round"',
        ) +
        line('M-9-92L9-100M-6-110L6-116', '#e89a2e', 3)
      )
    case 'frog':
      // The frog's eyes belong to its ears, and `face` leaves out the usual pair for an animal
      // frog. They are repeated, not mirrored, so that the white glint sits at the upper left in
      // both.
      return (
        canvas.mirrored(circle(50, -68, 30, coat)) +
        canvas.repeated(circle(0, 0, 19, '#fff') + circle(0, 2, 13, '#2c2433') + circle(-4, -3, 4.5, '#fff'), [
          [-50, -72],
          [50, -72],
        ])
      )
    case 'deer':
      return canvas.mirrored(
        line('M36-66C44-94 40-112 52-134M45-98Q62-100 72-118', '#9c6b46', 10) +
          path('M66-52C92-84 120-78 122-68S104-30 86-26Z', coat) +
          path('M82-50Q100-70 112-66T90-36Z', inner),
      )
    case 'axolotl': {
      const gill = shade(inner, 0.05)
      // Three gills a side, all in one path. The thin second line follows the same courses in a
      // lighter tint and has to come after the wide one to show.
      return canvas.mirrored(
        line('M78-44Q104-62 112-84M88-16Q116-24 134-40M90 14Q114 20 132 12', gill, 15) +
          line('M88-52Q102-64 108-78M98-20Q114-26 128-36M98 16Q114 18 126 13', tint(gill, 0.4), 5),
      )
    }
    case 'imp':
      return canvas.mirrored(
        path('M34-66C30-96 46-118 66-122C58-104 70-84 74-52Z', canvas.vinyl(inner)) +
          path('M86-26C112-44 128-40 134-34Q120-4 90 8Z', coat),
      )
    case 'alien':
      return canvas.mirrored(line('M30-66Q34-100 56-114', shade(fur, 0.2), 7) + circle(58, -118, 14, canvas.vinyl(inner)))
    case 'pig':
      return canvas.mirrored(
        path('M34-68C50-100 84-104 92-96Q98-66 78-38Z', coat) + path('M60-58Q78-70 92-94Q96-64 78-42Z', inner),
      )
    case 'cow':
      return canvas.mirrored(
        path('M40-70Q40-98 58-106Q74-92 66-56Z', canvas.vinyl('#f0dcc0')) +
          path('M74-46C104-70 126-58 128-48S106-20 88-16Z', dark),
      )
    case 'shark':
      // The back fin leans to one side, so it is drawn once as it stands; only the side fins are
      // mirrored.
      return (
        path('M-30-66C-18-112 14-128 30-124Q16-100 34-64Z', coat) +
        canvas.mirrored(path('M84 10Q112 14 122 40Q100 42 80 36Z', coat))
      )
    case 'owl':
      return canvas.mirrored(
        path('M24-64C44-84 74-116 98-116C92-92 98-60 88-24Z', coat) + path('M54-74Q76-96 86-100Q82-80 84-58Z', inner),
      )
    case 'robot':
      return (
        canvas.mirrored(rect(84, -20, 28, 46, 9, canvas.vinyl(inner)) + circle(70, -74, 9, coat)) +
        line('M0-70V-104', shade(fur, 0.25), 8) +
        circle(0, -112, 15, canvas.vinyl(inner))
      )
    case 'pixel':
      return canvas.mirrored(path('M38-60V-94H52V-110H80V-76H94V-40Z', coat) + rect(58, -94, 16, 30, 0, inner))
    case 'ghost':
      return path('M-40-66C-44-116 4-142 44-122C18-114 16-94 38-64Z', coat)
    case 'goldfish': {
      const fin = canvas.fade([tint(fur, 0.55), fur])
      return (
        path('M-52-56C-56-112-14-144 30-136Q18-122 28-112Q46-112 54-102Q42-90 50-56Z', fin) +
        line('M-24-66Q-24-100 0-120M4-66Q4-92 20-106M26-62Q28-82 36-92', tint(fur, 0.7), 4) +
        canvas.mirrored(
          path('M78-18C108-54 146-54 158-34Q136-24 138-8Q154 2 154 22C128 40 100 38 80 28Z', fin) +
            line('M92-8Q116-30 136-34M96 6Q116 0 132 2M92 16Q112 24 134 20', tint(fur, 0.7), 4),
        )
      )
    }
    case 'clockwork':
      // The dashes make the teeth of a cog. A radius of 38 gives a circumference of about 238.8,
      // and one dash and gap take 29.8, so eight teeth fit almost exactly. The stroke covers radii
      // 30 to 46 and the disc of 36 hides its inner part, leaving teeth 10 long. Change the radius
      // and the dashes must change too.
      return canvas.mirrored(
        circle(72, -66, 38, 'none', `stroke="${shade(fur, 0.2)}" stroke-width="16" stroke-dasharray="15 14.8"`) +
          circle(72, -66, 36, coat) +
          circle(72, -66, 17, inner) +
          circle(72, -66, 7, '#ffe9b0'),
      )
    case 'dumpling':
      return ''
    case 'penguin':
      return line('M0-74Q-6-94-18-98M2-74Q4-96 14-104', shade(fur, 0.1), 9)
  }
}

/** What tells an animal's face apart: patches, stripes, a muzzle. Drawn on the head, under the eyes. */
export function markings(canvas: Canvas, species: Species, fur: string, accent: string): string {
  const pale = tint(fur, 0.65)
  const dark = '#4a4352'
  // Spans y 15 to 59, so it lies under both the nose and the mouth, which are drawn later.
  const muzzle = ellipse(0, 37, 32, 22, pale)
  switch (species) {
    case 'panda':
      return canvas.mirrored(ellipse(39, 15, 23, 27, dark, 'transform="rotate(-24 39 15)"'))
    case 'fox':
      return canvas.mirrored(path('M0 50C20 40 40 8 88 22C84 56 48 76 0 76Z', '#fff8ee'))
    case 'tiger':
      return (
        line('M0-76V-48M-18-74L-14-54M18-74L14-54M-92 8L-72 12M-90 26L-74 26M92 8L72 12M90 26L74 26', shade(fur, 0.62), 8) +
        muzzle
      )
    case 'cat':
      return star(0, -44, 15, accent) + muzzle
    case 'bunny':
      return canvas.mirrored(ellipse(64, 37, 20, 13, accent, 'opacity=".45"'))
    case 'owl':
      // Each disc reaches from x 38 back to -4, so the two overlap by 8 across the middle and
      // leave no gap between the eyes.
      return canvas.mirrored(circle(38, 14, 42, accent)) + path('M-22-78Q0-30 0-12Q0-30 22-78Z', shade(fur, 0.2))
    case 'robot':
      return (
        rect(-78, -26, 156, 88, 30, pale) +
        canvas.repeated(circle(0, 0, 5, shade(fur, 0.3)), [
          [-74, -54],
          [74, -54],
        ]) +
        line('M-40-54H40', shade(fur, 0.25), 5)
      )
    case 'pixel':
      // The square starts at 0,0, so the places are its top left corners, not its middles. That is
      // why the cheek at -78 is matched by one at 62: 62 + 16 = 78.
      return canvas.repeated(rect(0, 0, 16, 16, 0, accent), [
        [-8, -60],
        [-24, -44],
        [-8, -44],
        [8, -44],
        [-78, 30],
        [62, 30],
      ])
    case 'ghost':
      return path('M-92 56Q0 96 92 56V90H-92Z', accent, 'opacity=".35"')
    case 'dumpling':
      return ellipse(0, -48, 70, 26, '#fff', 'opacity=".6"')
    case 'goldfish':
      return (
        ellipse(0, 66, 66, 34, accent) +
        line('M-34-42Q-22-28-10-42Q2-28 14-42Q26-28 38-42M-22-60Q-10-46 2-60Q14-46 26-60', tint(fur, 0.5), 5)
      )
    case 'clockwork':
      return (
        muzzle +
        line('M0-76V-30', shade(fur, 0.3), 4) +
        canvas.repeated(circle(0, 0, 5, tint(fur, 0.6)), [
          [-18, -52],
          [18, -52],
        ])
      )
    case 'alien':
      // The spots are uneven on purpose of shape: no two match across the middle, so mirrored
      // would not do.
      return canvas.repeated(ellipse(0, 0, 13, 9, shade(fur, 0.14)), [
        [-46, -46],
        [14, -58],
        [62, -28],
      ])
    case 'dragon':
      return ellipse(0, 40, 54, 30, pale)
    case 'imp':
      return path('M0-66Q14-46 0-30Q-14-46 0-66Z', accent)
    case 'penguin':
      return path('M0-26C14-56 78-50 78 8C78 50 44 70 0 70S-78 50-78 8C-78-50-14-56 0-26Z', '#fffaf2')
    case 'cow':
      return path('M20-77C66-72 94-40 94 2C70 22 30 10 24-20S16-60 20-77Z', dark) + ellipse(0, 42, 40, 24, '#ffc9cf')
    case 'shark':
      return path('M-88 26Q0 0 88 26C78 62 44 77 0 77S-78 62-88 26Z', '#fff')
    case 'sheep':
      return canvas.repeated(circle(0, 0, 25, canvas.vinyl('#fffaf2')), [
        [-62, -50],
        [62, -50],
        [-34, -70],
        [34, -70],
        [0, -76],
      ])
    case 'unicorn':
      return (
        path('M-20-78C-30-50-60-44-84-34Q-78-66-20-78Z', accent) +
        path('M-20-78C-4-52-22-36-42-34Q-30-56-40-70Z', tint(accent, 0.45))
      )
    case 'dog':
      // The blaze ends at y 20, inside the muzzle, and both are pale, so they run together as one
      // patch.
      return path('M-14-78Q0-10-10 20H10Q0-10 14-78Z', pale) + muzzle
    case 'deer':
      return (
        muzzle +
        canvas.repeated(ellipse(0, 0, 6, 8, accent), [
          [-20, -56],
          [20, -56],
          [0, -38],
          [-46, -42],
          [46, -42],
        ])
      )
    case 'bear':
    case 'mouse':
      return muzzle
    // Lop, koala, frog, axolotl and pig end up here, and so would a new species without a case.
    default:
      return ''
  }
}

/** The nose, if the species has one worth drawing. */
export function nose(species: Species, accent: string): string {
  switch (species) {
    case 'pig':
      return ellipse(0, 29, 19, 13, '#f58ea4') + ellipse(-7, 29, 3.5, 5.5, '#b8506c') + ellipse(7, 29, 3.5, 5.5, '#b8506c')
    case 'koala':
      return ellipse(0, 22, 13, 18, '#4a4352') + ellipse(-4, 13, 4, 5, '#8d8499')
    case 'penguin':
      return path('M-15 24Q0 12 15 24Q0 42-15 24Z', '#ffa733')
    case 'cow':
      // Two nostrils suffice, as the pink muzzle they sit on comes from `markings`.
      return ellipse(-14, 36, 4, 5, '#d0828f') + ellipse(14, 36, 4, 5, '#d0828f')
    case 'dragon':
    case 'frog':
    case 'alien':
    case 'axolotl':
    case 'shark':
    case 'imp':
    case 'pixel':
    case 'dumpling':
    case 'ghost':
    case 'goldfish':
    case 'robot':
      // These have to be listed, because the default below draws a nose.
      return ''
    case 'owl':
      return path('M-11 22Q0 14 11 22Q8 38 0 42Q-8 38-11 22Z', '#f2a23b')
    case 'cat':
    case 'bunny':
    case 'lop':
    case 'unicorn':
      return path('M-6 23Q0 20 6 23Q4 30 0 31Q-4 30-6 23Z', accent)
    default:
      // Ends at y 26 + 6.5 = 32.5, just above the mouths, which begin at about 38.
      return ellipse(0, 26, 9, 6.5, '#3d3340') + ellipse(-3, 24, 3, 1.6, '#fff', 'opacity=".6"')
  }
}
