import type { Account } from '../core/auth'
import type { Fields } from '../core/body'
import { type Reader, readJson } from '../core/read-body'
import type { Db } from '../core/store'
import { countGuess, forgetGuesses } from './guesses'
import { isPasswordAside } from './passwords'

export interface Proof {
  fields: Fields
  /** The hash that the password fits: by the time of the handler the account may have another. */
  provenHash?: string
}

interface Claim {
  /** How guesses at this account are counted. */
  account: string
  password: string
  find: (db: Db) => Account | undefined
}

/** Reads a request that brings a password, and judges it before the request's transaction. */
export const readProof =
  (
    transact: <Found>(find: (db: Db) => Found) => Found,
    claimOf: (fields: Fields, caller?: { id: number }) => Claim,
  ): Reader<Proof> =>
  async (request, now, caller) => {
    const { body: fields, fingerprint } = await readJson(request, now, caller)
    const { account, password, find } = claimOf(fields, caller)
    const guessing = { request, now, account }
    const hash = transact((db) => {
      countGuess(db, guessing)
      return find(db)?.passwordHash
    })
    const isRight = await isPasswordAside(password, hash)
    if (isRight) transact((db) => forgetGuesses(db, guessing))
    return { body: { fields, provenHash: isRight ? hash : undefined }, fingerprint }
  }
