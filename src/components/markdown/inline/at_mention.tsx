import {defineMessage} from 'react-intl';
import {Text, type StyleProp, type TextStyle} from 'react-native';

import {openCopySheet} from '@/components/bottom_sheet/copy_sheet';
import {PressableText} from '@/components/press/pressable_text';
import {Screens, type ScreenName} from '@/constants/screens';
import {openUserProfile} from '@/managers/navigation/openers';
import {useTheme} from '@/theme/provider';

import type {HighlightKey} from '../transforms/highlights';
import {inOwnDirection} from './own_direction';
import {useMention} from './use_mention';

type Props = {
  mentionName: string;
  /** If missing, only mentions of the reader's own name are highlighted. */
  mentionKeys?: readonly HighlightKey[];
  /** Whether the mention is one of the reader's keywords. It is then also highlighted if nobody has that name. */
  isKeyword?: boolean;
  channelId?: string;
  location?: ScreenName;
  isSearchResult?: boolean;
  disableAtChannelMentionHighlight?: boolean;
  textStyle?: StyleProp<TextStyle>;
};

const COPY_MENTION = defineMessage({id: 'mobile.mention.copy_mention', defaultMessage: 'Copy Mention'});

export function AtMention({
  mentionName,
  mentionKeys,
  isKeyword,
  channelId,
  location = Screens.CHANNEL,
  textStyle,
  ...props
}: Props) {
  const theme = useTheme();
  const {kind, name, rest, concernsMe, user} = useMention(mentionName, mentionKeys);
  if ((kind === 'unknown' && !isKeyword) || (kind === 'special' && props.disableAtChannelMentionHighlight)) {
    return <Text style={textStyle}>{`@${mentionName}`}</Text>;
  }

  const style =
    concernsMe || kind === 'unknown'
      ? {color: theme.mentionHighlightLink, backgroundColor: theme.mentionHighlightBg}
      : {color: theme.linkColor};
  return (
    <Text style={textStyle}>
      {user ? (
        <PressableText
          {...inOwnDirection(`@${name}`)}
          style={style}
          onPress={props.isSearchResult ? undefined : () => openUserProfile({location, userId: user.id, channelId})}
          onLongPress={() => openCopySheet(COPY_MENTION, `@${user.username}`)}
        />
      ) : (
        <Text {...inOwnDirection(`@${name}`)} style={style} />
      )}
      {rest}
    </Text>
  );
}
