import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {OptionItem} from '@/components/option_item';
import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {useServer, useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {deleteFileCache, getAllFilesInCachesDirectory} from '@/utils/file/cache';
import {getFormattedFileSize} from '@/utils/file/size';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {SettingItem} from './setting_item';

const messages = defineMessages({
  deleteFiles: {id: 'settings.advanced.delete_data', defaultMessage: 'Delete local files'},
  confirmation: {
    id: 'settings.advanced.delete_message.confirmation',
    defaultMessage: 'This will delete all files downloaded through the app for this server. Please confirm to proceed.',
  },
  cancel: {id: 'settings.advanced.cancel', defaultMessage: 'Cancel'},
  delete: {id: 'settings.advanced.delete', defaultMessage: 'Delete'},
  library: {id: 'settings.advanced.component_library', defaultMessage: 'Component library'},
});

export function AdvancedSettings() {
  const {formatMessage} = useIntl();
  const {database} = useServer();
  const isDevMode = useObserved(() => observeConfigBooleanValue(database, 'EnableDeveloper'), [database]);
  return (
    <SettingContainer testID='advanced_settings'>
      <DeleteLocalFiles />
      {isDevMode && (
        <SettingItem
          screen={Screens.COMPONENT_LIBRARY}
          label={formatMessage(messages.library)}
          testID='advanced_settings.component_library.option'
        />
      )}
    </SettingContainer>
  );
}

function DeleteLocalFiles() {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const measure = () => getAllFilesInCachesDirectory(serverUrl).totalSize ?? 0;
  const [size, setSize] = useState(measure);

  function deleteFiles() {
    deleteFileCache(serverUrl);
    setSize(measure());
  }

  const confirm = usePreventDoubleTap(async () => {
    if (
      await askYesOrNo(intl, {
        title: messages.deleteFiles,
        question: messages.confirmation,
        no: messages.cancel,
        yes: messages.delete,
        isDestructive: true,
      })
    ) {
      deleteFiles();
    }
  });
  return (
    <OptionItem
      type='default'
      destructive
      icon='trash-can-outline'
      label={intl.formatMessage(messages.deleteFiles)}
      info={getFormattedFileSize(size)}
      disabled={size === 0}
      action={confirm}
      testID='advanced_settings.delete_data.option'
    />
  );
}
