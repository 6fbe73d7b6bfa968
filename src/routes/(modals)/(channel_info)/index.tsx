import {useMemo} from 'react';

import {useNavigationHeader} from '@/components/navigation_header/hooks';
import {getModalHeaderOptions} from '@/components/navigation_header/options';
import type {Screens} from '@/constants/screens';
import {navigateBack} from '@/managers/navigation/navigate';
import {usePropsFromParams} from '@/managers/navigation/params';
import {ChannelInfo} from '@/screens/channel_info';
import {useTheme} from '@/theme/provider';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

export default function ChannelInfoRoute() {
  const {channelId, title} = usePropsFromParams<typeof Screens.CHANNEL_INFO>();
  const theme = useTheme();
  const close = usePreventDoubleTap(navigateBack);
  const headerOptions = useMemo(
    () => ({...getModalHeaderOptions(theme, close, 'close.channel_info.button'), headerTitle: title}),
    [theme, close, title],
  );
  useNavigationHeader({showWhenPushed: true, headerOptions});
  return <ChannelInfo channelId={channelId} />;
}
