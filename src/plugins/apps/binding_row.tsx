import {OptionItem} from '@/components/option_item';
import type {AppBinding, AppContext} from '@/types/app';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {useAppBinding} from './use_app_binding';

type Props = {
  binding: AppBinding;
  context: AppContext;
  /** The thread in which the app answers. */
  rootId?: string;
  /** Closes the list of rows. The app is asked after that, since its answer leads nowhere once its place has closed. */
  close: () => Promise<void>;
  testID: string;
};

/** An option of a list that an app has added. */
export function BindingRow({binding, context, rootId, close, testID}: Props) {
  const run = useAppBinding(context, rootId);
  const [press] = useOneAtATime(async () => {
    await close();
    await run(binding);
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
