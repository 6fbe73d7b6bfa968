import {memo} from 'react';
import {useIntl} from 'react-intl';
import {Text, View, type StyleProp, type ViewStyle} from 'react-native';

import {CachedImage} from '@/components/pictures/cached_image';
import {PressArea, type PressAreaProps} from '@/components/press/press_area';
import {EMOJI_ROW_MARGIN, EMOJI_SIZE} from '@/constants/emoji';
import type {DefaultImage} from '@/managers/navigation/screen_props';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {spokenEmojiName} from '@/utils/emoji/names';
import {imageCacheId} from '@/utils/image_cache_id';

import {EmojiWrapper} from '../emoji';
import {FileIcon} from '../files/file_icon';
import {type EmojiSectionItem, NO_EMOJI} from './sections';

export type OnEmojiPress = (name: string) => void;

const CELL_SIZE = EMOJI_SIZE + EMOJI_ROW_MARGIN;
const SECTION_HEADER_HEIGHT = 28;

export function SectionHeader({section}: {section: EmojiSectionItem}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.header}>
      <Text role='heading' aria-level={3} style={styles.title}>
        {useIntl().formatMessage(section.title)}
      </Text>
    </View>
  );
}

type RowProps = {names: string[]; perRow: number; defaultImage?: DefaultImage; onEmojiPress: OnEmojiPress};

export const EmojiRow = memo(function EmojiRow({names, perRow, defaultImage, onEmojiPress}: RowProps) {
  const styles = getStyles(useTheme());
  const cell = {width: `${100 / perRow}%`, height: CELL_SIZE} as const;
  // The place is the key, so that a row keeps its views when the list reuses it.
  return (
    <View style={styles.row}>
      {names.map((name, place) =>
        name === NO_EMOJI ? (
          <ImageEmoji key={place} {...defaultImage} style={cell} onPress={() => onEmojiPress(NO_EMOJI)} />
        ) : (
          <TouchableEmoji key={place} name={name} style={cell} onPress={() => onEmojiPress(name)} />
        ),
      )}
    </View>
  );
});

type CellProps = Omit<PressAreaProps, 'style'> & {style?: StyleProp<ViewStyle>};

export function TouchableEmoji({name, size = 30, ...props}: CellProps & {name: string; size?: number}) {
  return (
    <Cell accessibilityLabel={spokenEmojiName(name)} {...props}>
      <EmojiWrapper emojiName={name} size={size} />
    </Cell>
  );
}

function ImageEmoji({file, imageUrl, ...props}: CellProps & DefaultImage) {
  const styles = getStyles(useTheme());
  const label = useIntl().formatMessage({id: 'emoji_picker.default', defaultMessage: 'Default'});
  return (
    <Cell accessibilityLabel={label} {...props}>
      {imageUrl ? (
        <CachedImage id={imageCacheId.bookmark(imageUrl)} source={{uri: imageUrl}} style={styles.image} />
      ) : (
        <FileIcon file={file} iconSize={30} />
      )}
    </Cell>
  );
}

export function Cell({style, ...props}: CellProps) {
  const styles = getStyles(useTheme());
  return (
    <PressArea
      {...props}
      style={({pressed, hovered}) => [styles.cell, (pressed || hovered) && styles.touched, style]}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {height: SECTION_HEADER_HEIGHT, justifyContent: 'center', backgroundColor: theme.centerChannelBg},
  title: {
    ...typography('Heading', 75, 'SemiBold'),
    paddingHorizontal: 8,
    textTransform: 'uppercase',
    color: dimmedColor(theme),
  },
  row: {flexDirection: 'row'},
  // Firefox draws an emoji that no font has as a box of numbers, twice as broad as the cell.
  cell: {alignItems: 'center', justifyContent: 'center', borderRadius: 4, overflow: 'hidden'},
  touched: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.08)},
  image: {width: 28, height: 28},
}));
