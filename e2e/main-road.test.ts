import { journey } from './journey'
import { calmly, walkTheRoad } from './road/road'

journey('one order, from a new family to its caregiver’s income', (walk) =>
  walkTheRoad(walk, calmly),
)
