import {useIntl} from 'react-intl';

import {useObserved} from '@/database/hooks';
import {observeBoRConfig} from '@/database/queries/post_settings';
import {useServer} from '@/database/server_context';
import type {BurnOnReadConfig} from '@/types/draft';

import {QuickActionButton} from './quick_action_button';

export type BurnChoice = {postBoRConfig?: BurnOnReadConfig; updatePostBoRStatus: (config: BurnOnReadConfig) => void};

export function BoRQuickAction({postBoRConfig, updatePostBoRStatus, testID}: BurnChoice & {testID: string}) {
  const {database} = useServer();
  const defaultBorConfig = useObserved(() => observeBoRConfig(database), [database]);
  const config = postBoRConfig ?? defaultBorConfig;
  return (
    <QuickActionButton
      icon='fire'
      label={useIntl().formatMessage({id: 'post_draft.burn_on_read', defaultMessage: 'Burn on read'})}
      onPress={() => config && updatePostBoRStatus({...config, enabled: !config.enabled})}
      role='switch'
      aria-checked={Boolean(config?.enabled)}
      testID={testID}
    />
  );
}
