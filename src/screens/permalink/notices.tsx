import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';

import {Button} from '@/components/button';
import {ChannelIllustration} from '@/components/illustrations/channel';
import {MessageNotFoundIllustration} from '@/components/illustrations/message_not_found';
import {Markdown} from '@/components/markdown';
import {Screens} from '@/constants/screens';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import type {JoinPrompt} from './load';
import {messages, PROMPTS} from './messages';

export function MessageNotFound({onClose}: {onClose: () => void}) {
  const {formatMessage} = useIntl();
  return (
    <>
      <Notice drawing={<MessageNotFoundIllustration />} title={formatMessage(messages.notFoundTitle)}>
        <Text style={getStyles(useTheme()).text}>{formatMessage(messages.notFoundText)}</Text>
      </Notice>
      <Footer>
        <Button size='lg' text={formatMessage(messages.okay)} onPress={() => onClose()} />
      </Footer>
    </>
  );
}

type PromptProps = {prompt: JoinPrompt; onJoin: () => void; onClose: () => void};

export function JoinPromptView({prompt, onJoin, onClose}: PromptProps) {
  const {channelName, teamName, isPrivate, joinedTeam, needsTeamJoin} = prompt;
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const {title, text, button} =
    PROMPTS[isPrivate ? 'private' : 'public'][joinedTeam || needsTeamJoin ? 'channelAndTeam' : 'channel'];
  return (
    <>
      <Notice drawing={<ChannelIllustration badge={isPrivate ? 'lock' : 'globe'} />} title={formatMessage(title)}>
        <Markdown
          value={formatMessage(text, {channelName, teamName})}
          baseTextStyle={styles.text}
          location={Screens.PERMALINK}
          disableAtMentions
          disableAtChannelMentionHighlight
          disableChannelLink
          disableGallery
          disableHashtags
        />
      </Notice>
      <Footer>
        <Button size='lg' text={formatMessage(button)} onPress={onJoin} />
        <Button size='lg' emphasis='tertiary' text={formatMessage(messages.cancel)} onPress={() => onClose()} />
      </Footer>
    </>
  );
}

export function Footer({children}: {children: ReactNode}) {
  return <View style={getStyles(useTheme()).footer}>{children}</View>;
}

function Notice({drawing, title, children}: {drawing: ReactNode; title: string; children: ReactNode}) {
  const styles = getStyles(useTheme());
  return (
    <ScrollView contentContainerStyle={styles.notice}>
      <View style={styles.drawing}>{drawing}</View>
      <Text role='heading' style={styles.title}>
        {title}
      </Text>
      {children}
    </ScrollView>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  notice: {flexGrow: 1, justifyContent: 'center', paddingHorizontal: 36, paddingBottom: 20},
  drawing: {alignItems: 'center'},
  title: {
    ...typography('Heading', 400),
    marginTop: 12,
    marginBottom: 16,
    textAlign: 'center',
    color: theme.centerChannelColor,
  },
  text: {...typography('Body', 100), textAlign: 'center', color: theme.centerChannelColor},
  footer: {gap: 8, padding: 20, borderTopWidth: 1, borderColor: changeOpacity(theme.centerChannelColor, 0.16)},
}));
