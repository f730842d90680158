const senders = new WeakMap<Request, string | undefined>()

/** The network address that a request came from; none for one of this process. */
export const senderOf = (request: Request) => senders.get(request)

export function sentFrom(address: string | undefined, request: Request) {
  senders.set(request, address?.replace(/^::ffff:/, ''))
  return request
}
