import { File, Paths } from 'expo-file-system'
import { shareAsync } from 'expo-sharing'

const SPREADSHEET = {
  mimeType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  UTI: 'org.openxmlformats.spreadsheetml.sheet',
}

const CSV = { mimeType: 'text/csv', UTI: 'public.comma-separated-values-text' }

/** Saves an export in the app's cache and lets the user choose the app that opens it. */
export async function openExport(response: Response, name: string): Promise<void> {
  const safeName = name.replace(/[^A-Za-z0-9_.-]+/g, '_')
  const isCsv = /\.csv$/i.test(name)
  const file = new File(Paths.cache, `${safeName}-${Date.now()}.${isCsv ? 'csv' : 'xlsx'}`)
  file.write(new Uint8Array(await response.arrayBuffer()))
  // The system's own opener may not read the app's cache; the share sheet hands the file over.
  await shareAsync(file.uri, isCsv ? CSV : SPREADSHEET)
}
