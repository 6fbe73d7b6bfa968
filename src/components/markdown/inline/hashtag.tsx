import type {StyleProp, TextStyle} from 'react-native';

import {PressableText} from '@/components/press/pressable_text';
import {Screens} from '@/constants/screens';
import {navigateToHomeTab, navigateToRoot} from '@/managers/navigation/navigate';
import {startDetached} from '@/utils/detached';

export function Hashtag({hashtag, linkStyle}: {hashtag: string; linkStyle: StyleProp<TextStyle>}) {
  const term = `#${hashtag}`;
  return (
    <PressableText style={linkStyle} onPress={() => startDetached(searchFor(term), 'Searching for a hashtag')}>
      {term}
    </PressableText>
  );
}

async function searchFor(searchTerm: string) {
  await navigateToRoot();
  navigateToHomeTab(Screens.SEARCH, {searchTerm});
}
