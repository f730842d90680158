import { untilSeen } from '@/core/overlay/meant-press'
import { useAction } from '@/core/query/use-action'

type Options<Input, Result> = Parameters<typeof useAction<Result, Input>>[1]

/**
 * An action that takes its row from the list without a question. It stays busy until the row that has
 * moved up under the pointer can be seen, where a second press would do the same to the next record:
 * every row's button waits for it.
 */
export const useRowAction = <Result, Input>(
  list: { refetch: () => unknown },
  work: (input: Input) => Promise<Result>,
  options: Options<Input, Result>,
) =>
  useAction(async (input: Input) => {
    const result = await work(input)
    await list.refetch()
    await untilSeen()
    return result
  }, options)
