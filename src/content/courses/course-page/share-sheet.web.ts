/** Opens the browser's share sheet. Many have none, and to close one is no failure. */
export async function openShareSheet(text: string) {
  await navigator.share?.({ text }).catch((error: Error) => {
    if (error.name !== 'AbortError') throw error
  })
}
