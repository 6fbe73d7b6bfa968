import {useIntl} from 'react-intl';
import {Text} from 'react-native';

import {Markdown} from '@/components/markdown';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {useTheme} from '@/theme/provider';

import {usePostConfig} from '../post_config';
import {getSystemTextStyle} from '../system_text';
import {hasOwnWording, systemSentence} from './system_sentence';

type Props = {post: PostModel; author?: UserModel; location: ScreenName};

/** A message of the server about a change in the channel, in the user's language. */
export function SystemMessage({post, author, location}: Props) {
  const intl = useIntl();
  const style = getSystemTextStyle(useTheme());
  const sentence = systemSentence(post, author?.username, usePostConfig().hideGuestTags);
  if (hasOwnWording(post) && !sentence) {
    return null;
  }
  const text = sentence ? intl.formatMessage(sentence.message, sentence.values) : post.message;
  return sentence?.skipMarkdown ? (
    <Text style={style}>{text}</Text>
  ) : (
    <Markdown value={text} baseTextStyle={style} channelId={post.channelId} location={location} disableGallery />
  );
}
