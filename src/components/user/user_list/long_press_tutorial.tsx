import type {RefObject} from 'react';
import {useIntl} from 'react-intl';
import type {View} from 'react-native';

import {LongPressIllustration} from '@/components/illustrations/long_press';
import {TutorialCard} from '@/components/tutorial/card';
import {TutorialHighlight} from '@/components/tutorial/highlight';
import {useTutorialOnce} from '@/components/tutorial/use_tutorial_once';
import {Tutorial} from '@/constants/tutorial';

export function LongPressTutorial({itemRef}: {itemRef: RefObject<View | null>}) {
  const intl = useIntl();
  const {visible, close} = useTutorialOnce(Tutorial.PROFILE_LONG_PRESS);
  const message = intl.formatMessage({
    id: 'user.tutorial.long_press',
    defaultMessage: "Long-press on an item to view a user's profile",
  });
  return (
    visible && (
      <TutorialHighlight itemRef={itemRef} onDismiss={close}>
        <TutorialCard message={message}>
          <LongPressIllustration />
        </TutorialCard>
      </TutorialHighlight>
    )
  );
}
