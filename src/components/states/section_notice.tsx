import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import type {ButtonEmphasis} from '@/components/button/styles';
import {Tag} from '@/components/labels/tag';
import {Markdown} from '@/components/markdown';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import type {ScreenName} from '@/constants/screens';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type SectionNoticeType = 'danger' | 'hint' | 'info' | 'success' | 'warning' | 'welcome';

type SectionNoticeAction = {
  text: string;
  onClick: () => void;
  leadingIcon?: IconName;
  trailingIcon?: IconName;
  loading?: boolean;
};

type Props = {
  title: string;
  /** The text may contain markdown. */
  text?: string;
  type?: SectionNoticeType;
  location: ScreenName;
  tags?: string[];
  primaryButton?: SectionNoticeAction;
  secondaryButton?: SectionNoticeAction;
  linkButton?: SectionNoticeAction;
  isDismissable?: boolean;
  onDismissClick?: () => void;
  squareCorners?: boolean;
  testID?: string;
};

type Color =
  | 'awayIndicator'
  | 'centerChannelColor'
  | 'dndIndicator'
  | 'errorTextColor'
  | 'onlineIndicator'
  | 'sidebarTextActiveBorder';
type Look = {tint: Color; icon?: IconName; iconColor?: Color};

const LOOKS: Record<SectionNoticeType, Look> = {
  danger: {tint: 'dndIndicator', icon: 'alert-outline', iconColor: 'errorTextColor'},
  hint: {tint: 'sidebarTextActiveBorder', icon: 'lightbulb-outline'},
  info: {tint: 'sidebarTextActiveBorder', icon: 'information-outline'},
  success: {tint: 'onlineIndicator', icon: 'check'},
  warning: {tint: 'awayIndicator', icon: 'alert-outline', iconColor: 'sidebarTextActiveBorder'},
  welcome: {tint: 'centerChannelColor'},
};

/** A framed notice among a screen's content. */
export function SectionNotice({title, text, type = 'info', tags, testID = 'sectionNoticeContainer', ...props}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {tint, icon, iconColor = tint} = LOOKS[type];
  const strength = type === 'welcome' ? 0.04 : 0.08;
  const colors = {
    backgroundColor: changeOpacity(theme[tint], strength),
    borderColor: changeOpacity(theme[tint], 2 * strength),
  };
  return (
    <View style={[styles.frame, colors, !props.squareCorners && styles.rounded]} testID={testID}>
      {icon && <VimbraIcon name={icon} size={20} color={theme[iconColor]} testID='sectionNoticeHeaderIcon' />}
      <View style={styles.body}>
        <Text style={styles.title}>{title}</Text>
        {text ? <Markdown value={text} baseTextStyle={styles.text} location={props.location} /> : null}
        {tags?.length ? (
          <View style={styles.tags}>
            {tags.map((tag) => (
              <Tag key={tag} message={tag} testID={`tag.${tag}`} />
            ))}
          </View>
        ) : null}
        {props.primaryButton && <SectionNoticeButton button={props.primaryButton} emphasis='primary' />}
        {props.secondaryButton && <SectionNoticeButton button={props.secondaryButton} emphasis='tertiary' />}
        {props.linkButton && <SectionNoticeButton button={props.linkButton} emphasis='link' />}
      </View>
      {props.isDismissable && props.onDismissClick && (
        <TouchFeedback
          onPress={() => props.onDismissClick?.()}
          style={styles.dismiss}
          accessibilityLabel={intl.formatMessage({id: 'server_upgrade.dismiss', defaultMessage: 'Dismiss'})}
          testID='sectionNoticeDismissButton'
        >
          <VimbraIcon name='close' size={18} color={dimmedColor(theme)} />
        </TouchFeedback>
      )}
    </View>
  );
}

function SectionNoticeButton({button, emphasis}: {button: SectionNoticeAction; emphasis: ButtonEmphasis}) {
  return (
    <Button
      emphasis={emphasis}
      text={button.text}
      onPress={button.onClick}
      iconName={button.trailingIcon ?? button.leadingIcon}
      isIconOnTheRight={Boolean(button.trailingIcon)}
      showLoader={button.loading}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  frame: {flexDirection: 'row', alignItems: 'flex-start', gap: 12, padding: 16, borderWidth: 1},
  rounded: {borderRadius: 4},
  body: {flex: 1, gap: 8},
  title: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
  text: {...typography('Body', 100), color: theme.centerChannelColor},
  tags: {flexDirection: 'row', flexWrap: 'wrap', gap: 4},
  dismiss: {width: 32, height: 32, margin: -6, alignItems: 'center', justifyContent: 'center'},
}));
