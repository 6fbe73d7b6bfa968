import type {RefObject} from 'react';
import {useIntl} from 'react-intl';
import type {View} from 'react-native';

import {TutorialHighlight} from '@/components/tutorial/highlight';
import {TutorialSwipeLeft} from '@/components/tutorial/swipe_left';
import {useTutorialOnce} from '@/components/tutorial/use_tutorial_once';
import {Tutorial} from '@/constants/tutorial';
import {useIsTablet} from '@/platform/device';

import {showActionsOf} from './use_server_actions';

/** Shows, once on each device, that a swipe on a server's row reveals actions. */
export function SwipeTutorial({serverUrl, row}: {serverUrl: string; row: RefObject<View | null>}) {
  const intl = useIntl();
  const isTablet = useIsTablet();
  const {visible, close} = useTutorialOnce(Tutorial.MULTI_SERVER);
  if (!visible) {
    return null;
  }

  function dismiss() {
    showActionsOf();
    close();
  }

  return (
    <TutorialHighlight itemRef={row} itemBorderRadius={8} onShow={() => showActionsOf(serverUrl)} onDismiss={dismiss}>
      <TutorialSwipeLeft
        message={intl.formatMessage({
          id: 'server.tutorial.swipe',
          defaultMessage: 'Swipe left on a server to see more actions',
        })}
        style={{bottom: isTablet ? 80 : 30}}
      />
    </TutorialHighlight>
  );
}
