type Alipay = Pick<
  typeof import('@uiw/react-native-alipay'),
  'alipay' | 'authInfo' | 'setAlipayScheme'
>

/** The binding to the Alipay app, looked up at the first use: most people never need it. */
export async function loadAlipay(): Promise<Alipay> {
  // The library is its module's default export, whatever its types say.
  const module: unknown = await import('@uiw/react-native-alipay')
  const { default: alipay } = module as { default: Alipay }
  alipay.setAlipayScheme('qinghelejufamily')
  return alipay
}
