import { useCascaderAreaData as provinces } from '@vant/area-data'
import type { Region } from '../../../src/domain/parcels/address'

type Place = ReturnType<typeof provinces>[number]

/** The app's pickers start on the regions 2, 3 and 4. */
let lastId = 1

const number = ({ text, children }: Place): Region => ({
  id: ++lastId,
  name: text,
  ...(children && { list: children.map(number) }),
})

/** The provinces of China with their cities and districts, numbered from the top down. */
export const districts = provinces().map(number)
