import {defineMessages, useIntl} from 'react-intl';

import {switchToChannelByName} from '@/actions/remote/channel_switch';
import {PressableOpacity} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {DeepLink} from '@/constants/deep_links';
import {useServerUrl} from '@/database/server_context';
import {showPermalink} from '@/managers/navigation/permalink';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {parseDeepLink} from '@/utils/deep_links';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import type {InlineEntity} from '../parser/tree';

const labels = defineMessages({
  POST: {id: 'mobile.burn_on_read.placeholder', defaultMessage: 'View message'},
  CHANNEL: {id: 'global_threads.options.open_in_channel', defaultMessage: 'Open in Channel'},
});

/** The badge that stands for a post or channel that a message cites. */
export function InlineEntityLink({entityType, entityId, linkUrl}: InlineEntity) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const open = usePreventDoubleTap(() =>
    entityType === 'POST'
      ? showPermalink(serverUrl, teamNameOf(linkUrl), entityId)
      : tellingFailure(switchToChannelByName(serverUrl, entityId, teamNameOf(linkUrl))),
  );
  return (
    <PressableOpacity
      role='link'
      accessibilityLabel={formatMessage(labels[entityType])}
      onPress={open}
      style={styles.badge}
    >
      <VimbraIcon name='link-variant' style={styles.icon} />
    </PressableOpacity>
  );
}

function teamNameOf(url: string): string {
  const link = parseDeepLink(url);
  return link.type === DeepLink.Permalink || link.type === DeepLink.Channel ? link.data.teamName : '';
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  badge: {
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.12),
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  icon: {fontSize: 10, color: dimmedColor(theme)},
}));
