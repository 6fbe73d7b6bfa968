import {useEffect, useState} from 'react';
import {withTiming} from 'react-native-reanimated';
import {scheduleOnRN} from 'react-native-worklets';

import {liftThumbnail, measureItem} from '@/components/gallery/group';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeLossOfPost} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {useLeaveWhen} from '@/managers/navigation/back';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import {AT_REST} from './geometry';
import {animateZoom, type Motion, TIMING} from './motion';

/**
 * Opens the viewer by flying the picture out of its thumbnail. Returns a function that flies it back and closes. What
 * was deleted or has burnt is closed at once.
 */
export function useLightbox(motion: Motion, galleryIdentifier: string, index: number, postId = ''): () => void {
  const {database} = useServer();
  const isGone = useObserved(() => observeLossOfPost(database, postId), [database, postId]);
  const [isClosed, setIsClosed] = useState(false);
  useLeaveWhen(Screens.GALLERY, isClosed || isGone === true);
  useEffect(() => liftThumbnail(galleryIdentifier, index), [galleryIdentifier, index]);

  async function fly(goal: 0 | 1) {
    motion.thumbnail.set(await measureItem(galleryIdentifier, index));
    motion.openness.set(withTiming(goal, TIMING, () => goal === 0 && scheduleOnRN(setIsClosed, true)));
  }
  useDidMount(() => startDetached(fly(1), 'Opening the gallery'));

  return () => {
    animateZoom(motion, AT_REST);
    motion.pull.set(withTiming(0, TIMING));
    startDetached(fly(0), 'Closing the gallery');
  };
}
