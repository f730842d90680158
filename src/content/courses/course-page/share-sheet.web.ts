/** Many browsers have no share sheet, and to close one is no failure. */
export async function openShareSheet(text: string) {
  await navigator.share?.({ text }).catch((error: Error) => {
    if (error.name !== 'AbortError') throw error
  })
}
