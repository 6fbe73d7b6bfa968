import {OptionItem} from '@/components/option_item';
import type {AppBinding, AppContext} from '@/types/app';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {useAppBinding} from './use_app_binding';

type Props = {
  binding: AppBinding;
  context: AppContext;
  /** The thread that the answer goes to. */
  rootId?: string;
  /** Closes the list of rows. The answer shows after it. */
  close: () => Promise<void>;
  testID: string;
};

/** What an app offers, in a list of options. */
export function BindingRow({binding, context, rootId, close, testID}: Props) {
  const run = useAppBinding(context, rootId);
  const [press] = useOneAtATime(async () => {
    const [showAnswer] = await Promise.all([run(binding), close()]);
    await showAnswer();
  });
  return (
    <OptionItem
      type='default'
      label={binding.label ?? ''}
      labelNumberOfLines={1}
      icon={{uri: binding.icon ?? ''}}
      action={() => press()}
      testID={testID}
    />
  );
}
