import {type RefObject, useEffect, useState} from 'react';
import type {View} from 'react-native';

import {Autocomplete} from '@/components/composer/autocomplete/autocomplete';
import {useKeyboardOverlap} from '@/platform/keyboard';

import {type FloatingListPlace, placeFloatingList} from './floating_list';

const PROVIDERS = {user: true, channel: true, emoji: true, slash: false};

type Props = {
  /** The view that the list is drawn in. */
  area: RefObject<View | null>;
  field: RefObject<View | null>;
  scrollOffset: number;
  channelId?: string;
  value: string;
  updateValue: (value: string) => void;
};

/** Suggests people, channels and emojis for the end of the header, on the side of its field that has more room. */
export function HeaderSuggestions({area, field, scrollOffset, ...text}: Props) {
  const overlap = useKeyboardOverlap(area);
  const [place, setPlace] = useState<FloatingListPlace>({growDown: false, position: 0, availableSpace: 0});

  useEffect(() => {
    area.current?.measureInWindow((_areaX, areaTop, _areaWidth, areaHeight) =>
      field.current?.measureInWindow((_x, top, _width, height) =>
        setPlace(placeFloatingList({top: top - areaTop, height}, areaHeight, overlap)),
      ),
    );
  }, [area, field, overlap, scrollOffset]);

  return <Autocomplete {...text} cursorPosition={text.value.length} autocompleteProviders={PROVIDERS} {...place} />;
}
