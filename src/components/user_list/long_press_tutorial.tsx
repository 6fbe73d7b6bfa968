import type {RefObject} from 'react';
import {useIntl} from 'react-intl';
import type {View} from 'react-native';

import {Tutorial} from '@/constants/tutorial';

import {LongPressIllustration} from '../illustrations/long_press';
import {TutorialCard} from '../tutorial/card';
import {TutorialHighlight} from '../tutorial/highlight';
import {useTutorialOnce} from '../use_tutorial_once';

const DELAY_MS = 300;

export function LongPressTutorial({itemRef}: {itemRef: RefObject<View | null>}) {
  const intl = useIntl();
  const {visible, close} = useTutorialOnce(Tutorial.PROFILE_LONG_PRESS, DELAY_MS);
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
