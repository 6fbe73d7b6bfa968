import {defineMessages, useIntl} from 'react-intl';

import {VimbraIcon} from '@/components/vimbra_icon';
import type {Theme} from '@/constants/themes';
import {useTheme} from '@/theme/provider';

const labels = defineMessages({
  away: {id: 'user_status.away', defaultMessage: 'Away'},
  dnd: {id: 'user_status.dnd', defaultMessage: 'Do Not Disturb'},
  offline: {id: 'user_status.offline', defaultMessage: 'Offline'},
  online: {id: 'user_status.online', defaultMessage: 'Online'},
});

/** The glyph of a presence. */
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
  switch (status) {
    case 'away':
      return {name: 'clock', color: theme.awayIndicator, label: labels.away} as const;
    case 'dnd':
      return {name: 'minus-circle', color: theme.dndIndicator, label: labels.dnd} as const;
    case 'online':
      return {name: 'check-circle', color: theme.onlineIndicator, label: labels.online} as const;
    default:
      return {name: 'circle-outline', color: '#949494', label: labels.offline} as const;
  }
}
