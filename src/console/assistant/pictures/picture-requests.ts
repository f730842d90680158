import { queryOptions } from '@tanstack/react-query'
import { read, readOptional, write } from '@/core/api/request'
import type { AiImageGenConfig, AiImageTestResult, CaptchaAssetPool } from './picture-types'

const PATH = '/api/v1/admin/config/image'

export const imageConfig = queryOptions({
  queryKey: ['image-config'],
  queryFn: () => read<AiImageGenConfig>(PATH),
})

export const saveImage = ({ version, ...body }: AiImageGenConfig) =>
  write(PATH, { method: 'PUT', body, version })

/** Makes a real picture, which takes up to 15 s and is paid for. */
export const testImage = () =>
  write<AiImageTestResult>(`${PATH}/test`, { timeout: 60_000, noRetry: true })

export const captchaPool = queryOptions({
  queryKey: ['captcha-pool'],
  queryFn: async (): Promise<CaptchaAssetPool> =>
    (await readOptional<CaptchaAssetPool>(`${PATH}/assets`)) ?? {},
  refetchInterval: ({ state }) => (state.data?.batch?.running ? 3000 : false),
})

export const triggerGenerate = (count: number) =>
  write<{ started?: boolean; reason?: string }>(`${PATH}/generate`, { body: { count } })
