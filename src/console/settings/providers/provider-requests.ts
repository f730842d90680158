import { queryOptions } from '@tanstack/react-query'
import { read, write } from '@/core/api/request'
import type {
  LocationProbeResult,
  LocationServiceConfig,
  OcrProbeResult,
  OcrServiceConfig,
  OcrUsageReport,
} from './provider-types'

const LOCATION = '/api/v1/admin/config/location'
const OCR = '/api/v1/admin/config/ocr'

export const locationConfig = queryOptions({
  queryKey: ['location-config'],
  queryFn: () => read<LocationServiceConfig>(LOCATION),
})

export const saveLocationConfig = ({ version, ...body }: LocationServiceConfig) =>
  write(LOCATION, { method: 'PUT', body, version })

export const testLocation = () => write<LocationProbeResult>(`${LOCATION}/test`)

export const ocrConfig = queryOptions({
  queryKey: ['ocr-config'],
  queryFn: () => read<OcrServiceConfig>(OCR),
})

export const saveOcrConfig = ({ version, ...body }: OcrServiceConfig) =>
  write(OCR, { body, version })

export const testOcr = () => write<OcrProbeResult>(`${OCR}/test`)

export const ocrUsage = (days: number) =>
  queryOptions({
    queryKey: ['ocr-usage', days],
    queryFn: () => read<OcrUsageReport>(`${OCR}/usage`, { query: { days } }),
  })
