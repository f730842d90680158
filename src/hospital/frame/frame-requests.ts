import { queryOptions } from '@tanstack/react-query'
import type { AdminProfile } from '@/console/shell'
import { read } from '@/core/api/request'

export const polledProfile = (accountId: AdminProfile['id']) =>
  queryOptions({
    queryKey: ['hospital', 'me', accountId],
    queryFn: () =>
      read<{ profile: AdminProfile }>('/api/v1/auth/me', { needs: 'profile', noRetry: true }),
    refetchInterval: 3000,
    refetchIntervalInBackground: true,
    gcTime: 0,
  })
