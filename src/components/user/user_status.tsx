import {defineMessages, useIntl} from 'react-intl';

import {VimbraIcon} from '@/components/vimbra_icon';
import type {Theme} from '@/constants/themes';
import {readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {oncePer} from '@/utils/functions';

const labels = defineMessages({
  away: {id: 'user_status.away', defaultMessage: 'Away'},
  dnd: {id: 'user_status.dnd', defaultMessage: 'Do Not Disturb'},
  offline: {id: 'user_status.offline', defaultMessage: 'Offline'},
  online: {id: 'user_status.online', defaultMessage: 'Online'},
});

/** Readable on `centerChannelBg`, which is behind the icon even in the sidebar. */
const colorsIn = oncePer(({centerChannelBg, awayIndicator, dndIndicator, onlineIndicator}: Theme) => ({
  away: readableWith(centerChannelBg, awayIndicator),
  dnd: readableWith(centerChannelBg, dndIndicator),
  offline: readableWith(centerChannelBg, '#949494'),
  online: readableWith(centerChannelBg, onlineIndicator),
}));

export function UserStatus({size = 6, status = 'offline'}: {size?: number; status?: string}) {
  const intl = useIntl();
  const {name, color, label} = presenceLook(status, useTheme());
  return (
    <VimbraIcon
      name={name}
      size={size}
      color={color}
      accessibilityLabel={intl.formatMessage(label)}
      testID={`user_status.indicator.${status}`}
    />
  );
}

export function presenceLook(status: string, theme: Theme) {
  const colors = colorsIn(theme);
  switch (status) {
    case 'away':
      return {name: 'clock', color: colors.away, label: labels.away} as const;
    case 'dnd':
      return {name: 'minus-circle', color: colors.dnd, label: labels.dnd} as const;
    case 'online':
      return {name: 'check-circle', color: colors.online, label: labels.online} as const;
    default:
      return {name: 'circle-outline', color: colors.offline, label: labels.offline} as const;
  }
}
