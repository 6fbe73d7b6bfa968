import {useEffect, useMemo} from 'react';
import {StyleSheet, Text, type ImageStyle, type StyleProp, type TextStyle} from 'react-native';

import {buildCustomEmojiImageUrl, fetchCustomEmojiInBatch} from '@/actions/remote/custom_emoji';
import {CachedImage, type CachedImageProps} from '@/components/pictures/cached_image';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {queryCustomEmojisByName} from '@/database/queries/custom_emoji';
import {useServer} from '@/database/server_context';
import {getEmojiByName, glyphOf} from '@/utils/emoji/names';

type Props = {
  /** Any alias, with or without a skin tone, or the name of a custom emoji. */
  emojiName: string;
  /** Stands in the place of an emoji that is not known. */
  literal?: string;
  /** If not given, the font size of `textStyle`. */
  size?: number;
  textStyle?: StyleProp<TextStyle>;
  imageStyle?: StyleProp<ImageStyle>;
  commonStyle?: StyleProp<TextStyle & ImageStyle>;
  testID?: string;
};

const OWN_PICTURES: Record<string, number | undefined> = {
  'tavrinelle.png': require('../../../assets/images/emojis/tavrinelle.png'),
};
/** Without this, a browser draws the picture below its line of text. */
const IN_LINE: TextStyle & ImageStyle = {verticalAlign: 'middle'};
const PLACEHOLDER: number = require('../../../assets/images/emojis/thumb.png');

/** The only names that a server gives to its own emoji. */
const CUSTOM_NAME = /^[\w+-]+$/;

/** Draws an emoji by its name: as a glyph, as a picture, or else as its `literal`. */
export function EmojiWrapper(given: Props) {
  const emojiName = given.emojiName.trim();
  const props = {...given, emojiName, size: given.size || StyleSheet.flatten(given.textStyle)?.fontSize};
  const standard = getEmojiByName(emojiName);
  if (standard?.fileName) {
    return <EmojiPicture {...props} source={OWN_PICTURES[standard.fileName]} cachePolicy='memory' />;
  }
  if (standard?.image) {
    // A glyph would take on the transparency of the text's colour.
    const style = [props.commonStyle, props.textStyle, {fontSize: props.size, color: '#000'}];
    return (
      <Text style={style} testID={props.testID}>
        {glyphOf(standard.image)}
      </Text>
    );
  }
  return CUSTOM_NAME.test(emojiName) ? <CustomEmoji {...props} /> : <Literal {...props} />;
}

function CustomEmoji(props: Props) {
  const {emojiName} = props;
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(
    () => ({
      isEnabled: observeConfigBooleanValue(database, 'EnableCustomEmoji'),
      emojis: queryCustomEmojisByName(database, [emojiName]).observe(),
    }),
    [database, emojiName],
  );
  const id = stored?.isEnabled ? stored.emojis.at(0)?.id : undefined;
  const isMissing = stored?.isEnabled && !id;
  useEffect(() => {
    if (isMissing) {
      fetchCustomEmojiInBatch(serverUrl, emojiName);
    }
  }, [isMissing, serverUrl, emojiName]);

  const uri = id && buildCustomEmojiImageUrl(serverUrl, id);
  const source = useMemo(() => (uri ? {uri} : undefined), [uri]);
  if (!source) {
    return <Literal {...props} />;
  }
  return <EmojiPicture {...props} source={source} placeholder={PLACEHOLDER} cachePolicy='disk' />;
}

/**
 * The picture of an emoji. The cache knows it by its address, under which it was fetched ahead: a name can pass to
 * another emoji.
 */
function EmojiPicture(props: Props & Pick<CachedImageProps, 'source' | 'placeholder' | 'cachePolicy'>) {
  const {emojiName, size} = props;
  return (
    <CachedImage
      recyclingKey={`${emojiName}-${size}`}
      source={props.source}
      placeholder={props.placeholder}
      cachePolicy={props.cachePolicy}
      contentFit='contain'
      placeholderContentFit='contain'
      transition={0}
      style={[IN_LINE, props.commonStyle, props.imageStyle, {width: size, height: size}]}
      accessibilityLabel={`:${emojiName}:`}
      testID={props.testID}
    />
  );
}

function Literal({literal, commonStyle, textStyle, testID}: Props) {
  return (
    <Text style={[commonStyle, textStyle]} testID={testID}>
      {literal}
    </Text>
  );
}
