import { Navigator } from 'expo-router'
import { useState } from 'react'
import { View } from 'react-native'
import { AdmittedContext, ConsolePage, EmptyState, Loading } from '@/console/kit'
import { asText } from '@/core/router/params'
import { ErrorBoundary } from '@/core/shell/error-boundary'
import { LOST_SCRIPT, type StandInProps } from '@/core/ui/lazy-part'
import { Page } from '@/session/page'
import { consoleTitle } from '../page-titles'

/** How many pages stay as they were left: on the way back a list has its filter and its place. */
const KEPT_PAGES = 3

/** The page in front, as the frame's own navigator has it: the address may be one step behind. */
export function useFrontPage(namespace: string) {
  const { state } = Navigator.useContext()
  const route = state.routes[state.index]
  const params: Record<string, unknown> = { ...route?.params }
  const name = (route?.name ?? 'index').replace(/\[(\w+)\]/g, (_, piece) =>
    encodeURIComponent(asText(params[piece]) ?? ''),
  )
  return {
    key: route?.key ?? '',
    path: `/${namespace}/${name}`.replace(/\/index$/, ''),
    inspect: asText([params.inspect].flat()[0]),
    expired: params.expired,
  }
}

/**
 * Whether the page in front is shown. One that was open when its right was withdrawn is, until it is
 * left: what has been typed there would be gone. The backend refuses what it asks for from then on.
 */
export function useStaysOpen(isOpen: boolean, isDenied: boolean) {
  const { state } = Navigator.useContext()
  const front = state.routes[state.index]?.key
  const [held, setHeld] = useState<string>()
  const isShown = isOpen || (isDenied && held === front)
  const next = isShown ? front : undefined
  if (next !== held) setHeld(next)
  return isShown
}

type Props = {
  isFrontOpen: boolean
  /** Whether the page in front only reads as yet. */
  isHidden?: boolean
}

/** Mounts only pages that have been admitted while they were in front. */
export function OpenPages({ isFrontOpen, isHidden = false }: Props) {
  const { state, descriptors } = Navigator.useContext()
  const front = state.routes[state.index]?.key
  const shown = isHidden ? undefined : front
  const near = state.routes
    .slice(0, state.index + 1)
    .slice(-KEPT_PAGES)
    .map(({ key }) => key)
  const [opened, setOpened] = useState<string[]>([])
  const mounted = near.filter((key) => (key === front ? isFrontOpen : opened.includes(key)))
  if (mounted.join() !== opened.join()) setOpened(mounted)

  return mounted.map((key) => (
    <View key={key} className="flex-1" style={key !== shown && { display: 'none' }}>
      <Page
        isInRegion
        name={descriptors[key]?.route.name ?? ''}
        isInFront={key === shown}
        titleOf={consoleTitle}
        StandIn={WaitingPage}
      >
        <AdmittedContext value={!isHidden}>
          <ErrorBoundary name="console-screen">{descriptors[key]?.render()}</ErrorBoundary>
        </AdmittedContext>
      </Page>
    </View>
  ))
}

function WaitingPage({ title = '', retry }: StandInProps) {
  return (
    <ConsolePage title={title} refreshLabel={false}>
      {retry ? (
        <EmptyState failed title={LOST_SCRIPT} actions={[{ label: '重新加载', onPress: retry }]} />
      ) : (
        <Loading />
      )}
    </ConsolePage>
  )
}
