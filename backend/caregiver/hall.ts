import type { Area } from '../core/platform'

export const hall: Area = {
  name: 'hall',
  routes(api) {
    // Whoever is not logged in as a caregiver looks around as a guest. There are no orders yet.
    api.get('/api/v1/caregiver/hall', 'public', ({ caller }) => {
      const orders = { active: [], available: [] }
      if (caller?.role !== 'caregiver') return { guest: true, canAccept: false, ...orders }

      const { nickname, status, idVerified = false } = caller.profile
      const canAccept = idVerified && status === 'approved'
      return {
        guest: false,
        idVerified,
        canAccept,
        isOnline: false,
        status,
        nickname,
        phone: caller.phone,
        ...orders,
      }
    })
  },
}
