/// <reference types="expo/types" />
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { registerRootComponent } from 'expo'
import { ExpoRoot } from 'expo-router'
import { Text } from 'react-native'

// The least that an app of this router and these queries can be. `npm run bench` holds the times of
// the real ones against its own, so that they count on any machine.

const pages: Record<string, object> = { './index.tsx': { default: () => <Text>空白页</Text> } }
const routes = Object.assign((path: string) => pages[path], {
  keys: () => Object.keys(pages),
  resolve: (path: string) => path,
  id: 'empty',
})
const queryClient = new QueryClient()

registerRootComponent(() => (
  <QueryClientProvider client={queryClient}>
    <ExpoRoot context={routes} />
  </QueryClientProvider>
))
