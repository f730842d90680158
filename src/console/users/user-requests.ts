import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, write } from '@/core/api/request'
import type { AdminFamilyUserRecord, FamilyUserDetail, SensitiveRevealAnswer } from './user-types'

const USERS = '/api/v1/admin/users'

const KEY = ['console', 'users'] as const

export const userList = queryOptions({
  queryKey: KEY,
  queryFn: () => readList<AdminFamilyUserRecord>(USERS, { at: 'rows' }),
})

export const userDetail = (id: number, { noRetry = false } = {}) =>
  queryOptions({
    queryKey: [...KEY, id],
    queryFn: () => read<FamilyUserDetail>(path`${USERS}/${id}`, { noRetry }),
  })

/** Reads the whole values. Each look is logged, and its answer must stay in no cache. */
export const revealSensitive = (id: number) =>
  read<SensitiveRevealAnswer>(path`${USERS}/${id}/reveal-sensitive`, { noRetry: true })

type BanBody = { reason: string } & ({ days: number } | { permanent: true; confirm: true })

export type AccountChange =
  | { action: 'unban' | 'reset-login' | 'reactivate'; body?: undefined }
  | { action: 'ban'; body: BanBody }

export const changeAccount = (id: number, { action, body }: AccountChange) =>
  write(path`${USERS}/${id}/${action}`, { body: body ?? {} })

export const logCall = (id: number) =>
  write(path`${USERS}/${id}/call-log`, { body: { action: 'dial' } })
