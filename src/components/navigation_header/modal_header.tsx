import {useMemo} from 'react';

import {navigateBack} from '@/managers/navigation/navigate';
import {usePageTitle} from '@/platform/router';
import {useTheme} from '@/theme/provider';

import {useNavigationHeader} from './hooks';
import {getModalHeaderOptions} from './options';
import {NavigationHeaderTitle} from './title';

type ModalHeader = {title: string; subtitle?: string; closeTestID: string};

/** Shows a header with a close button on the first screen of a modal. Meant for screens whose title changes. */
export function useModalHeader({title, subtitle, closeTestID}: ModalHeader): void {
  const theme = useTheme();
  const headerOptions = useMemo(
    () => ({
      ...getModalHeaderOptions(theme, navigateBack, closeTestID),
      headerTitle: () => <NavigationHeaderTitle title={title} subtitle={subtitle} />,
    }),
    [theme, closeTestID, title, subtitle],
  );
  usePageTitle(title);
  useNavigationHeader({showWhenPushed: true, headerOptions});
}
