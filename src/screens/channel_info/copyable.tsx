import type {ReactNode} from 'react';

import {type CopyOffer, offerToCopy} from '@/components/bottom_sheet/copy_sheet';
import {PressArea} from '@/components/press/press_area';

type Props = {offer: CopyOffer; children: ReactNode; testID: string};

/** A text whose long press offers to copy it. It may hold links. */
export function Copyable({offer, ...props}: Props) {
  const open = () => offerToCopy(offer);
  return <PressArea role='group' onLongPress={open} {...props} />;
}
