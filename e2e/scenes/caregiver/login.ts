import { PEOPLE, type Scene } from '../../screens/scene'

/** A scene's login signs nothing: she signs the two general agreements here, but not her own. */
function signed(): Pick<Scene, 'stage' | 'steps'> {
  let token = ''
  return {
    stage(levers) {
      token = levers.signIn({ role: 'caregiver', phone: PEOPLE.caregiver.usual }).token
    },
    async steps(page) {
      for (const id of [1, 2]) {
        await page.request.post(new URL('/api/v1/agreements/sign', page.url()).href, {
          headers: { authorization: `Bearer ${token}` },
          data: { agreementId: id, versionId: id },
        })
      }
      await page.reload()
      await page.getByRole('button', { name: '用户服务协议，已签署' }).waitFor()
    },
  }
}

export const scenes: Scene[] = [
  { path: '/caregiver-login', as: null, reads: false },
  { path: '/caregiver-quick-login', as: null, reads: false },
  { path: '/caregiver/agreements' },
  { path: '/caregiver/agreements', note: 'signed', ...signed() },
  { path: '/caregiver/bind-phone', reads: false },
  { path: '/caregiver/change-phone', reads: false },
]
