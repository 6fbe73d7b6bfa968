import {defineMessages, type IntlShape, type MessageDescriptor, useIntl} from 'react-intl';

import {archiveChannel, unarchiveChannel} from '@/actions/remote/channel_change';
import {MenuRow} from '@/components/menu/menu_row';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import type {ChannelModel} from '@/database/models/channel';
import {canViewArchivedChannels} from '@/database/queries/config';
import {useServer, useServerUrl} from '@/database/server_context';
import {alertErrorWithFallback} from '@/managers/alerts';
import {useClose} from '@/managers/navigation/back';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';

import {confirm} from './confirm';

const archiving = defineMessages({
  label: {id: 'channel_info.archive', defaultMessage: 'Archive Channel'},
  title: {id: 'channel_info.archive_title', defaultMessage: 'Archive {term}'},
  staysReadable: {
    id: 'channel_info.archive_description.can_view_archived',
    defaultMessage:
      'This will archive the channel from the team. Channel contents will still be accessible by channel members.\n\nAre you sure you wish to archive the {term} {name}?',
  },
  disappears: {
    id: 'channel_info.archive_description.cannot_view_archived',
    defaultMessage:
      'This will archive the channel from the team and remove it from the user interface. Archived channels can be unarchived if needed again.\n\nAre you sure you wish to archive the {term} {name}?',
  },
  failed: {
    id: 'channel_info.archive_failed',
    defaultMessage: 'An error occurred trying to archive the channel {displayName}',
  },
});

const unarchiving = defineMessages({
  label: {id: 'channel_info.unarchive', defaultMessage: 'Unarchive Channel'},
  title: {id: 'channel_info.unarchive_title', defaultMessage: 'Unarchive {term}'},
  question: {
    id: 'channel_info.unarchive_description',
    defaultMessage: 'Are you sure you want to unarchive the {term} {name}?',
  },
  failed: {
    id: 'channel_info.unarchive_failed',
    defaultMessage: 'An error occurred trying to unarchive the channel {displayName}',
  },
});

const kinds = defineMessages({
  public: {id: 'channel_info.public_channel', defaultMessage: 'Public Channel'},
  private: {id: 'channel_info.private_channel', defaultMessage: 'Private Channel'},
});

export function Archive({channel}: {channel: ChannelModel}) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();

  const close = useClose();

  async function archive() {
    const staysReadable = await canViewArchivedChannels(database);
    const question = staysReadable ? archiving.staysReadable : archiving.disappears;
    if (await askAndChange(intl, channel, {...archiving, question}, () => archiveChannel(serverUrl, channel.id))) {
      if (staysReadable) {
        await close();
      } else if (NavigationStore.getFocusedScreen() === Screens.CHANNEL_SETTINGS) {
        await navigateToRoot();
      }
    }
  }

  return (
    <MenuRow
      destructive
      leftIcon='archive-outline'
      text={intl.formatMessage(archiving.label)}
      onPress={archive}
      testID='channel_settings.archive.option'
    />
  );
}

export function Unarchive({channel}: {channel: ChannelModel}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();

  const close = useClose();

  async function unarchive() {
    if (await askAndChange(intl, channel, unarchiving, () => unarchiveChannel(serverUrl, channel.id))) {
      await close();
    }
  }

  return (
    <MenuRow
      destructive
      leftIcon='archive-arrow-up-outline'
      text={intl.formatMessage(unarchiving.label)}
      onPress={unarchive}
      testID='channel_settings.unarchive.option'
    />
  );
}

/** Resolves to whether the user has agreed and the server has made the change. */
async function askAndChange(
  intl: IntlShape,
  {type, displayName}: ChannelModel,
  texts: Record<'failed' | 'question' | 'title', MessageDescriptor>,
  change: () => ReturnType<typeof archiveChannel>,
): Promise<boolean> {
  const term = intl.formatMessage(type === General.OPEN_CHANNEL ? kinds.public : kinds.private);
  const question = intl.formatMessage(texts.question, {term: term.toLowerCase(), name: displayName});
  if (!(await confirm(intl, intl.formatMessage(texts.title, {term}), question))) {
    return false;
  }
  const result = await change();
  if ('error' in result) {
    alertErrorWithFallback(intl, result.error, texts.failed, {displayName});
    return false;
  }
  return true;
}
