import {useIntl} from 'react-intl';
import {Pressable, StyleSheet, Text, View, type LayoutChangeEvent, type Role} from 'react-native';

import {Toggle} from '@/components/forms/toggle';
import type {IconOrPictureSource} from '@/components/pictures/icon_or_picture';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ITEM_HEIGHT} from '@/constants/view';
import {device} from '@/platform/device';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {UserChip, type UserChipProps} from '../chips/user_chip';
import {VimbraIcon} from '../vimbra_icon';
import {OptionIcon} from './option_icon';
import {RadioItem} from './radio_item';

type OptionType = 'arrow' | 'default' | 'link' | 'none' | 'radio' | 'remove' | 'select' | 'toggle';

type Behaviour =
  | {type: 'toggle'; action?: (isOn: boolean) => unknown}
  | {type?: Exclude<OptionType, 'toggle'>; action?: (value: string) => unknown};

export type OptionItemProps = Behaviour & {
  label: string;
  labelNumberOfLines?: number;
  /** What a press hands to `action`. */
  value?: string;
  selected?: boolean;
  description?: string;
  descriptionNumberOfLines?: number;
  /** Shows the description beside the label instead of below it. */
  inline?: boolean;
  icon?: IconOrPictureSource;
  iconColor?: string;
  destructive?: boolean;
  nonDestructiveDescription?: boolean;
  info?: string | Pick<UserChipProps, 'user' | 'onPress'>;
  isInfoDestructive?: boolean;
  /** Gives `info` all the room that the label does not need, and a second line if necessary. */
  longInfo?: boolean;
  onRemove?: () => void;
  isRadioCheckmark?: boolean;
  disabled?: boolean;
  onLayout?: (event: LayoutChangeEvent) => void;
  testID?: string;
};

/** A row in a list of options or settings. Without a `type` it cannot be pressed. */
export function OptionItem({testID = 'optionItem', ...given}: OptionItemProps) {
  const props = {...given, testID};
  const styles = getStyles(useTheme());
  const style = [styles.row, props.info && !props.longInfo && styles.withInfo, props.disabled && styles.disabled];
  const row = {style, onLayout: props.onLayout, testID};
  const content = (
    <>
      <Caption {...props} />
      <Info {...props} />
      <Accessory {...props} />
    </>
  );
  if (!props.type || props.type === 'none' || props.type === 'toggle') {
    return <View {...row}>{content}</View>;
  }

  const role = roleOf(props);
  return (
    <TouchFeedback
      litOnHover
      isFlush
      {...row}
      role={role}
      aria-checked={role === 'radio' ? Boolean(props.selected) : undefined}
      // "Log out" above "Log out of VESK" would be said twice.
      accessibilityLabel={props.description?.startsWith(props.label) ? props.description : undefined}
      disabled={props.disabled}
      onPress={() => props.action?.(props.value ?? '')}
    >
      {content}
    </TouchFeedback>
  );
}

function roleOf({type, info}: OptionItemProps): Role {
  // A button must not contain another button.
  if (type === 'remove' || (typeof info === 'object' && info.onPress)) {
    return 'group';
  }
  return type === 'radio' || type === 'select' ? 'radio' : 'button';
}

function Caption(props: OptionItemProps) {
  const {label, description, icon, type, destructive, testID} = props;
  const styles = getStyles(useTheme());
  const isInline = Boolean(props.inline && description);
  return (
    <View style={[styles.caption, props.longInfo && styles.shortCaption, Boolean(description) && styles.topAligned]}>
      {icon && (
        <View style={styles.icon}>
          <OptionIcon icon={icon} iconColor={props.iconColor} destructive={destructive} />
        </View>
      )}
      {type === 'radio' && <RadioItem selected={props.selected} checkedBody={props.isRadioCheckmark} />}
      <View style={[styles.texts, isInline && styles.inlineTexts]}>
        <Text
          numberOfLines={props.labelNumberOfLines}
          style={[
            styles.label,
            isInline && styles.inlineLabel,
            destructive && styles.warning,
            type === 'link' && styles.link,
          ]}
          testID={`${testID}.label`}
        >
          {label}
        </Text>
        {Boolean(description) && (
          <Text
            numberOfLines={props.descriptionNumberOfLines}
            style={[
              isInline ? styles.inlineDescription : styles.description,
              destructive && !props.nonDestructiveDescription && styles.warning,
            ]}
            testID={`${testID}.description`}
          >
            {description}
          </Text>
        )}
      </View>
    </View>
  );
}

function Info({info, destructive, isInfoDestructive, longInfo, testID}: OptionItemProps) {
  const styles = getStyles(useTheme());
  if (!info) {
    return null;
  }
  return (
    <View style={[styles.info, longInfo && styles.longInfo]}>
      {typeof info === 'string' ? (
        <Text
          numberOfLines={longInfo ? 2 : 1}
          style={[styles.infoText, (destructive || isInfoDestructive) && styles.warning]}
          testID={`${testID}.info`}
        >
          {info}
        </Text>
      ) : (
        <UserChip user={info.user} onPress={info.onPress} testID={`${testID}.info`} />
      )}
    </View>
  );
}

function Accessory(props: OptionItemProps) {
  const {label, selected = false, disabled, testID} = props;
  const intl = useIntl();
  const styles = getStyles(useTheme());
  switch (props.type) {
    case 'arrow':
      return <VimbraIcon name='chevron-right' style={styles.arrow} />;
    case 'select':
      return selected ? <VimbraIcon name='check' style={styles.link} testID={`${testID}.selected`} /> : null;
    case 'toggle':
      return (
        <>
          {/* The switch is too small for a finger, so the whole row flips it. */}
          <Pressable
            aria-hidden
            accessible={false}
            tabIndex={-1}
            onPress={() => !disabled && props.action?.(!selected)}
            style={StyleSheet.absoluteFill}
            testID={`${testID}.row`}
          />
          <Toggle
            value={selected}
            onValueChange={(isOn) => {
              props.action?.(isOn);
            }}
            disabled={disabled}
            accessibilityLabel={label}
            testID={`${testID}.toggled.${selected}.button`}
          />
        </>
      );
    case 'remove':
      return (
        <TouchFeedback
          onPress={() => props.onRemove?.()}
          disabled={disabled}
          hitSlop={11}
          style={styles.remove}
          accessibilityLabel={intl.formatMessage(
            {id: 'generic.remove_item', defaultMessage: 'Remove {name}'},
            {name: label},
          )}
          testID={`${testID}.remove.button`}
        >
          <VimbraIcon name='close' style={styles.removeIcon} />
        </TouchFeedback>
      );
    default:
      return null;
  }
}

const HAS_LARGER_LETTERS = device.textScale > 1;

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    minHeight: ITEM_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    outlineOffset: 2,
  },
  // Beside the info, larger letters would leave the label no room for a whole word.
  withInfo: {flexWrap: HAS_LARGER_LETTERS ? 'wrap' : 'nowrap', rowGap: 0},
  disabled: {opacity: 0.6},
  caption: {flexGrow: 1, flexShrink: 1, flexDirection: 'row', alignItems: 'center'},
  shortCaption: {flexGrow: 0, flexShrink: 0, maxWidth: '60%'},
  topAligned: {alignItems: 'flex-start'},
  icon: {marginRight: 16},
  texts: {flexShrink: 1},
  inlineTexts: {flexDirection: 'row', gap: 4},
  label: {...typography('Body', 200), color: theme.centerChannelColor},
  inlineLabel: {...typography('Body', 200, 'SemiBold'), flexShrink: 0},
  description: {...typography('Body', 75), marginTop: 2, color: dimmedColor(theme)},
  inlineDescription: {...typography('Body', 200), flexShrink: 1, color: theme.centerChannelColor},
  info: {
    maxWidth: HAS_LARGER_LETTERS ? '100%' : '50%',
    flexDirection: 'row',
    justifyContent: 'flex-end',
    marginLeft: 'auto',
  },
  longInfo: {flex: 1, maxWidth: '100%'},
  infoText: {
    ...typography('Body', 100),
    flexShrink: 1,
    textAlign: 'right',
    color: dimmedColor(theme),
  },
  warning: {color: theme.dndIndicator},
  link: {color: theme.linkColor},
  arrow: {color: changeOpacity(theme.centerChannelColor, 0.6)},
  remove: {marginRight: 16},
  removeIcon: {fontSize: 18, color: dimmedColor(theme)},
}));
