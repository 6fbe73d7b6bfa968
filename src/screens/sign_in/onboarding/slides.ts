import type {ComponentType} from 'react';
import {defineMessages, type MessageDescriptor} from 'react-intl';

import {CallsSvg, ChatSvg, IntegrationsSvg, TeamCommunicationSvg} from '@/components/illustrations/onboarding';

export type Slide = {Picture: ComponentType; title: MessageDescriptor; description: MessageDescriptor};

export const SLIDES: Slide[] = [
  {
    Picture: ChatSvg,
    ...defineMessages({
      title: {id: 'onboarding.welcome', defaultMessage: 'Welcome'},
      description: {
        id: 'onboaring.welcome_description',
        defaultMessage:
          'Tavrinelle is an open source platform for developer collaboration. Secure, flexible, and integrated with your tools.',
      },
    }),
  },
  {
    Picture: TeamCommunicationSvg,
    ...defineMessages({
      title: {id: 'onboarding.realtime_collaboration', defaultMessage: 'Collaborate in real‑time'},
      description: {
        id: 'onboarding.realtime_collaboration_description',
        defaultMessage:
          'Persistent channels, direct messaging, and file sharing works seamlessly so you can stay connected, wherever you are.',
      },
    }),
  },
  {
    Picture: CallsSvg,
    ...defineMessages({
      title: {id: 'onboarding.calls', defaultMessage: 'Start secure audio calls instantly'},
      description: {
        id: 'onboarding.calls_description',
        defaultMessage:
          'When typing isn’t fast enough, switch from channel-based chat to secure audio calls with a single tap.',
      },
    }),
  },
  {
    Picture: IntegrationsSvg,
    ...defineMessages({
      title: {id: 'onboarding.integrations', defaultMessage: 'Integrate with tools you love'},
      description: {
        id: 'onboarding.integrations_description',
        defaultMessage:
          'Go beyond chat with tightly-integrated product solutions matched to common development processes.',
      },
    }),
  },
];

export const LAST_SLIDE_INDEX = SLIDES.length - 1;
export const ONBOARDING_CONTENT_MAX_WIDTH = 520;
