import {useMemo} from 'react';
import {useIntl} from 'react-intl';

import {useNavigationHeader} from '@/components/navigation_header/hooks';
import {getModalHeaderOptions} from '@/components/navigation_header/options';
import type {Screens} from '@/constants/screens';
import {navigateBack} from '@/managers/navigation/navigate';
import {usePropsFromParams} from '@/managers/navigation/params';
import {EditPost} from '@/screens/edit_post';
import {useTheme} from '@/theme/provider';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

export default function EditPostRoute() {
  const headerTitle = useIntl().formatMessage({id: 'mobile.edit_post.title', defaultMessage: 'Editing Message'});
  const theme = useTheme();
  const close = usePreventDoubleTap(navigateBack);
  const headerOptions = useMemo(
    () => ({...getModalHeaderOptions(theme, close, 'close.edit_post.button'), headerTitle}),
    [theme, close, headerTitle],
  );
  useNavigationHeader({showWhenPushed: true, headerOptions});
  return <EditPost {...usePropsFromParams<typeof Screens.EDIT_POST>()} />;
}
