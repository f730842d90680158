import { setTimeout } from 'node:timers/promises'
import gcoord from 'gcoord'
import type { BrowserContext, Page } from 'playwright-core'

type Text = string | RegExp

/** The button in front: sheets and dialogs come last in the page. */
export const button = (page: Page, name: Text) =>
  page.getByRole('button', { name, exact: true }).last()

export const tap = (page: Page, name: Text) => button(page, name).click()

/** Ticks a contract, which is off until its text has come. */
export async function agree(page: Page, name = /已阅读并同意/) {
  await page.getByRole('checkbox', { name }).click()
  await page.getByRole('checkbox', { name, checked: true }).waitFor()
}

export const see = (page: Page, text: Text) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).last().waitFor()

/** Reads a dialog that waits for an answer, and gives it. */
export async function acknowledge(page: Page, text: Text) {
  const dialog = page.getByTestId('dialog-host')
  await dialog.getByText(text).waitFor()
  await dialog.getByRole('button').last().click()
  await dialog.getByText(text).waitFor({ state: 'detached' })
}

export const SAMPLE_DOOR = { lng: 104.0812, lat: 30.6541 }

/** Puts the phone at a door, that of the sample address in 成都 unless said, and lets it listen. */
export async function standAtTheDoor(phone: BrowserContext, { lng, lat } = SAMPLE_DOOR) {
  // Browsers do not speak the map's coordinates.
  const [longitude, latitude] = gcoord.transform([lng, lat], gcoord.GCJ02, gcoord.WGS84)
  await phone.grantPermissions(['geolocation', 'microphone'])
  await phone.setGeolocation({ latitude, longitude, accuracy: 10 })
}

export async function drawSignature(page: Page) {
  await page.locator('canvas').scrollIntoViewIfNeeded()
  const pad = (await page.locator('canvas').boundingBox())!
  await page.mouse.move(pad.x + 40, pad.y + 40)
  await page.mouse.down()
  await page.mouse.move(pad.x + 160, pad.y + 70, { steps: 6 })
  await page.mouse.up()
}

/** Waits for what no page shows. */
export async function until(what: string, isSo: () => boolean) {
  const end = performance.now() + 30_000
  while (!isSo()) {
    if (performance.now() > end) throw new Error(`Waited in vain for ${what}`)
    await setTimeout(50)
  }
}
