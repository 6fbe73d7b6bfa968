import {useMemo} from 'react';
import {useIntl} from 'react-intl';

import {useNavigationHeader} from '@/components/navigation_header/hooks';
import {getLoginModalHeaderOptions, getModalHeaderOptions} from '@/components/navigation_header/options';
import type {Screens} from '@/constants/screens';
import {navigateBack} from '@/managers/navigation/navigate';
import {usePropsFromParams} from '@/managers/navigation/params';
import {useIsTablet} from '@/platform/device';
import {usePageTitle} from '@/platform/router';
import {EditServer, editServerMessages} from '@/screens/sign_in/edit_server';
import {useTheme} from '@/theme/provider';

const CLOSE_BUTTON = 'close.edit_server.button';

export default function EditServerRoute() {
  const {serverId} = usePropsFromParams<typeof Screens.EDIT_SERVER>();
  const headerTitle = useIntl().formatMessage(editServerMessages.title);
  const theme = useTheme();
  const isTablet = useIsTablet();
  const headerOptions = useMemo(
    () =>
      isTablet
        ? {...getModalHeaderOptions(theme, navigateBack, CLOSE_BUTTON), headerTitle, headerTransparent: false}
        : getLoginModalHeaderOptions(theme, navigateBack, CLOSE_BUTTON),
    [isTablet, theme, headerTitle],
  );
  usePageTitle(headerTitle);
  useNavigationHeader({showWhenPushed: true, headerOptions});
  return <EditServer serverId={serverId} />;
}
