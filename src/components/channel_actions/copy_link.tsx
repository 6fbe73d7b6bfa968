import {defineMessages, useIntl} from 'react-intl';
import {map, of, switchMap} from 'rxjs';

import {copyLinkAndClose, tryToCopy} from '@/components/bottom_sheet/copy';
import {MenuRow} from '@/components/menu/menu_row';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {useObserved} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeTeam} from '@/database/queries/team';
import {useServer} from '@/database/server_context';
import {showSnackBar} from '@/managers/snack_bar';
import {channelLink} from '@/utils/url/rewrite';

import {AnimatedOptionBox} from './animated_option_box';

type Props = {channelId: string; testID: string};

const messages = defineMessages({
  copied: {id: 'channel_info.copied', defaultMessage: 'Copied'},
  copy: {id: 'channel_info.copy_link', defaultMessage: 'Copy Link'},
});

export function CopyChannelLinkBox({channelId, ...box}: Props & {onAnimationEnd?: () => unknown}) {
  const intl = useIntl();
  const link = useChannelLink(channelId);
  async function copy() {
    const isCopied = await tryToCopy(link);
    if (!isCopied) {
      showSnackBar({barType: SNACK_BAR_TYPE.LINK_COPY_FAILED});
    }
    return isCopied;
  }
  return (
    <AnimatedOptionBox
      {...box}
      iconName='link-variant'
      text={intl.formatMessage(messages.copy)}
      animatedText={intl.formatMessage(messages.copied)}
      onPress={copy}
    />
  );
}

export function CopyChannelLinkOption({channelId, ...row}: Props & {inSheet?: boolean}) {
  const link = useChannelLink(channelId);
  return (
    <MenuRow
      {...row}
      leftIcon='link-variant'
      text={useIntl().formatMessage(messages.copy)}
      onPress={() => copyLinkAndClose(link)}
    />
  );
}

function useChannelLink(channelId: string): string | undefined {
  const {serverUrl, database} = useServer();
  return useObserved(
    () =>
      observeChannel(database, channelId).pipe(
        switchMap((channel) =>
          channel
            ? observeTeam(database, channel.teamId).pipe(
                map((team) => team && channelLink(serverUrl, team.name, channel.name)),
              )
            : of(undefined),
        ),
      ),
    [serverUrl, database, channelId],
  );
}
