import type { AppRole } from '@/core/logins/saved-logins'
import { Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { textField } from '../core/body'
import type { Area } from '../core/platform'
import { accountCounts } from '../family/account-counts'
import { serviceAddresses } from '../family/addresses'
import { changeOwnWords, ownWordsOf } from '../family/own-words'
import { readableFile, signedAddress } from '../files/stored-files'

const ROLES: AppRole[] = ['family', 'caregiver']

type Asked = Parameters<typeof signedAddress>[0]

/** What the users of the apps tell others of themselves. */
export const basicProfile: Area = {
  name: 'basic-profile',
  routes(api) {
    api.get('/api/v1/family/me', 'family', ({ db, caller, ...asked }) => ({
      ...shown(caller, asked),
      ...ownWordsOf(db, caller),
      ...accountCounts(db, caller, asked.now),
      real_name: caller.profile.idVerified ? caller.profile.realName : undefined,
    }))

    api.get('/api/v1/family/basic-profile', 'family', ({ db, caller, ...asked }) => ({
      ...shown(caller, asked),
      ...ownWordsOf(db, caller),
      addressCount: db(serviceAddresses).count({ accountId: caller.id }),
    }))

    for (const role of ROLES) {
      api.put(`/api/v1/${role}/basic-profile`, role, ({ db, caller, body, ...asked }) => {
        const changes: Partial<Account> = {}
        if (body.nickname !== undefined) {
          changes.profile = { ...caller.profile, nickname: nicknameOf(textField(body, 'nickname')) }
        }
        if (body.avatarKey !== undefined) {
          changes.avatarKey = readableFile(db, caller, textField(body, 'avatarKey')).key
        }
        return {
          ...shown(db(accounts).update(caller.id, changes), asked),
          ...changeOwnWords(db, caller, body),
        }
      })
    }
  },
}

function nicknameOf(text: string) {
  const nickname = text.trim()
  if ([...nickname].length > 30) throw new Refusal(400, 'NICKNAME_TOO_LONG', '昵称不能超过30字')
  return nickname
}

const shown = ({ phone, avatarKey, profile }: Account, asked: Asked) => ({
  nickname: profile.nickname,
  avatarUrl: avatarKey && signedAddress(asked, avatarKey),
  phone,
  id_verified: profile.idVerified ?? false,
})
