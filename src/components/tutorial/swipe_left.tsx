import {Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Canvas} from '../illustrations/parts';
import {TutorialCard, type TutorialCardProps} from './card';

export function TutorialSwipeLeft(props: TutorialCardProps) {
  return (
    <TutorialCard {...props}>
      <SwipeLeftHand fillColor={useTheme().centerChannelColor} />
    </TutorialCard>
  );
}

function SwipeLeftHand({fillColor}: {fillColor: string}) {
  return (
    <Canvas width={55} height={48}>
      <Path d='M42 6H5m5-5L5 6l5 5' stroke={fillColor} strokeWidth={2} opacity={0.5} />
      <Path
        d='M28 15a3 3 0 0 1 6 0v11a2.5 2.5 0 0 1 5 1a2.5 2.5 0 0 1 5 1.5a2.5 2.5 0 0 1 5 1.5v8q0 10-10 10h-4q-5 0-8-4l-7-9a2.8 2.8 0 0 1 4-4l4 4Z'
        fill={fillColor}
      />
    </Canvas>
  );
}
