import { Refusal } from './answer'
import { hash } from './hash'

/** The version of the content that an editor is shown. */
export const versionOf = (content: object) => hash(JSON.stringify(content)).slice(0, 16)

/** Content for an editor, with its version. */
export const withVersion = <Content extends object>(content: Content) => ({
  ...content,
  version: versionOf(content),
})

/**
 * Refuses a save or a verdict that began from other content than what is stored now. A verdict on
 * several records names the version of each.
 */
export const refuseOutdated = (request: Request, ...contents: object[]) =>
  refuseUnseen(request, contents, '内容刚刚被更新过，请先查看最新内容')

/** The same, with words that tell what holds now. */
export function refuseUnseen(request: Request, contents: object[], words: string) {
  const version = request.headers.get('if-match')
  if (version && version !== contents.map(versionOf).join()) {
    throw new Refusal(409, 'OUTDATED', words)
  }
}
