import type {SharedValue} from 'react-native-reanimated';

import type {MentionPick} from '@/types/draft';

type Props = {
  /** Of the list's lower edge, above that of the portal's host. */
  position: SharedValue<number>;
  availableSpace: SharedValue<number>;
  channelId: string;
  rootId: string;
  value: string;
  cursorPosition: number;
  updateValue: (value: string) => void;
  shouldDirectlyReact: boolean;
  portalName: string;
  /** `text` is the composer's without the term that was being typed. */
  onMentionPicked: (pick: MentionPick, text: string) => void;
};

// Not built yet.
export function Autocomplete(_props: Props) {
  return null;
}
