/** How WeChat and Alipay lead back into the app. Their bindings read these links: no page opens. */
const RETURN_LINK = /^(wx\w+:|\w+:\/\/(safepay\b|[^/]+\/wx\w+\/))/

export const redirectSystemPath = ({ path }: { path: string }) =>
  RETURN_LINK.test(path) ? null : path
