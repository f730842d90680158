import type { createBackend } from '@backend/backend'
import type { Page } from 'playwright-core'
import type { Flavor } from '../../scripts/build'

/** What has a folder in e2e/scenes: the two apps, and the consoles on a computer. */
export type App = Flavor | 'console'
export const APPS: App[] = ['family', 'caregiver', 'console']

export type Levers = ReturnType<typeof createBackend>['levers']

/** A screen, or one moment of it, as it is photographed and checked. */
export interface Scene {
  /** The address, with its query. */
  path: string
  /** Tells apart the scenes of one path. */
  note?: string
  /**
   * Who is logged in, where it is not the app's usual sample person; `null` for nobody. In a
   * console it is a user name: usually "hq", and "chengdu" under "/branch".
   */
  as?: string | null
  /**
   * What reads from the backend is also seen loading and failed, and must show the failure. The
   * first scene of a path is taken to read unless it says `false`, its further ones only if they
   * say `true`. Counters and badges, which may stay silent, do not count as reading.
   */
  reads?: boolean
  /**
   * The scene is also seen by somebody who has nothing yet; in a console, for a province without
   * any.
   */
  empty?: true
  /** A console's first scene of a path is also seen in a dark theme; its further ones if they say. */
  dark?: boolean
  stage?(levers: Levers): void
  /** What is done once the screen is open. */
  steps?(page: Page): Promise<unknown>
  /** The name of its picture in the README. */
  readme?: string
}

export const PEOPLE = {
  family: { usual: '13800000001', newcomer: '13800000002' },
  caregiver: { usual: '13800000101', newcomer: '13800000104' },
} satisfies Record<Flavor, object>

export const tap =
  (...names: string[]) =>
  async (page: Page) => {
    for (const name of names) await page.getByRole('button', { name }).first().click()
  }

type Move = Parameters<Levers['playOrder']>[0]['move']

/** Plays the sample order 4, which its caregiver has accepted, further. */
export const play =
  (...moves: Move[]) =>
  (levers: Levers) => {
    for (const move of moves) levers.playOrder({ id: 4, move, undone: true })
  }

export const online = (levers: Levers) =>
  levers.setCaregiver({ phone: PEOPLE.caregiver.usual, isOnline: true })
