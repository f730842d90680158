/** What the phone's own voice has said, the newest last. */
export const spoken: string[] = []

export const phoneSpeech = {
  speak(text: string) {
    if (text.trim()) spoken.push(text)
  },
  stop: async () => {},
}
