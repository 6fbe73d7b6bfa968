import {defineMessages, useIntl, type MessageDescriptor} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, readableOnTint, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type TagType = keyof ReturnType<typeof getColors>;
type TagSize = keyof typeof FONTS;

type TagProps = {
  message: string | MessageDescriptor;
  icon?: IconName;
  type?: TagType;
  size?: TagSize;
  uppercase?: boolean;
  testID?: string;
};

const FONTS = {xs: typography('Heading', 25), s: typography('Heading', 75), m: typography('Heading', 100)};

const messages = defineMessages({
  agent: {id: 'post_info.agent', defaultMessage: 'Agent'},
  bot: {id: 'post_info.bot', defaultMessage: 'Bot'},
  guest: {id: 'post_info.guest', defaultMessage: 'Guest'},
});

export function Tag({message, icon, type = 'general', size = 's', uppercase, testID}: TagProps) {
  const intl = useIntl();
  const {backgroundColor, color} = getColors(useTheme())[type];
  const font = FONTS[size];
  return (
    <View style={[styles.tag, {backgroundColor}]}>
      {icon && <VimbraIcon name={icon} size={font.fontSize} color={color} testID={testID && `${testID}.icon`} />}
      <Text numberOfLines={1} style={[styles.text, font, {color}, uppercase && styles.uppercase]} testID={testID}>
        {typeof message === 'string' ? message : intl.formatMessage(message)}
      </Text>
    </View>
  );
}

type FixedTagProps = Pick<TagProps, 'size' | 'testID'>;

export function AgentTag(props: FixedTagProps) {
  return <Tag {...props} message={messages.agent} uppercase />;
}

export function BotTag(props: FixedTagProps) {
  return <Tag {...props} message={messages.bot} uppercase />;
}

export function GuestTag(props: FixedTagProps) {
  return <Tag {...props} message={messages.guest} uppercase />;
}

const getColors = makeStyleSheetFromTheme((theme) => {
  const solid = (color: string) => ({
    backgroundColor: readableWith(theme.buttonColor, color),
    color: theme.buttonColor,
  });
  const dim = (color: string, opacity: number) => ({
    backgroundColor: changeOpacity(color, opacity),
    color: readableOnTint(theme, color, opacity),
  });
  return {
    general: dim(theme.centerChannelColor, 0.08),
    info: solid(theme.buttonBg),
    infoDim: dim(theme.buttonBg, 0.12),
    danger: solid(theme.dndIndicator),
    dangerDim: dim(theme.dndIndicator, 0.12),
    success: solid(theme.onlineIndicator),
    warning: solid(theme.awayIndicator),
  };
});

const styles = StyleSheet.create({
  tag: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 4,
    paddingVertical: 2,
    borderRadius: 4,
  },
  text: {flexShrink: 1},
  uppercase: {textTransform: 'uppercase'},
});
