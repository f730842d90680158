import { faKitchenSet, faOtter, faUser } from '@fortawesome/free-solid-svg-icons'
import { render, screen, waitFor } from '@testing-library/react-native'
import { Path } from 'react-native-svg'
import { Icon } from './icon'
import { NamedIcon } from './named-icon'

// Browsers begin with a few.
jest.mock('./first-glyphs', () => require('./first-glyphs.web'))

const drawn = () => screen.UNSAFE_getAllByType(Path).map(({ props }) => props.d)
const pathsOf = (...icons: (typeof faUser)[]) => icons.map(({ icon }) => icon[4])

test('icons that are not there yet leave their place free or to another one, then come', async () => {
  render(
    <>
      <Icon name="kitchen-set" />
      <NamedIcon name="kitchen-set" fallback="user" />
      <NamedIcon name="otter" fallback="user" />
      <NamedIcon name="constructor" fallback="user" />
    </>,
  )
  expect(drawn()).toEqual(pathsOf(faUser, faUser, faUser))
  await waitFor(() => expect(drawn()).toEqual(pathsOf(faKitchenSet, faKitchenSet, faOtter, faUser)))
})
