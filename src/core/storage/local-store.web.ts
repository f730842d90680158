// A browser that refuses storage throws at the first touch: `async` turns that into a rejection.
export const localStore = {
  get: async (key: string): Promise<string | null> => localStorage.getItem(key),
  set: async (key: string, text: string): Promise<void> => localStorage.setItem(key, text),
  remove: async (...keys: string[]): Promise<void> => {
    for (const key of keys) localStorage.removeItem(key)
  },
}
