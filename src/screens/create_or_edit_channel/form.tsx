import {useRef, useState} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {FloatingTextInput, type FloatingTextInputRef} from '@/components/floating_text_input';
import {OptionItem} from '@/components/option_item';
import {ErrorTextComponent} from '@/components/states/error_text';
import {MAX_CHANNEL_NAME_LENGTH} from '@/constants/channel';
import {PAGE_COLUMN} from '@/constants/view';
import {device} from '@/platform/device';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {typography} from '@/theme/typography';
import {useDebounce} from '@/utils/hooks/use_debounce';

import {HeaderSuggestions} from './header_suggestions';

export type ChannelFields = {displayName: string; purpose: string; header: string; isPrivate: boolean};

type Props = {
  channelId?: string;
  fields: ChannelFields;
  onChange: (change: Partial<ChannelFields>) => void;
  error: unknown;
  headerOnly: boolean;
  offersPrivate: boolean;
};

const ROOM_ABOVE_KEYBOARD = 62;
const SCROLL_REST_MS = 200;

const messages = defineMessages({
  makePrivate: {id: 'channel_modal.makePrivate.label', defaultMessage: 'Make Private'},
  makePrivateHelp: {
    id: 'channel_modal.makePrivate.description',
    defaultMessage:
      'When a channel is set to private, only invited team members can access and participate in that channel',
  },
  name: {id: 'channel_modal.name', defaultMessage: 'Name'},
  nameExample: {id: 'channel_modal.nameEx', defaultMessage: 'Bugs, Marketing'},
  purpose: {id: 'channel_modal.purpose', defaultMessage: 'Purpose'},
  purposeExample: {id: 'channel_modal.purposeEx', defaultMessage: 'A channel to file bugs and improvements'},
  purposeHelp: {id: 'channel_modal.descriptionHelp', defaultMessage: 'Describe how this channel should be used.'},
  header: {id: 'channel_modal.header', defaultMessage: 'Header'},
  headerExample: {id: 'channel_modal.headerEx', defaultMessage: 'Use Markdown to format header text'},
  headerHelp: {
    id: 'channel_modal.headerHelp',
    defaultMessage:
      'Specify text to appear in the channel header beside the channel name. For example, include frequently used links by typing link text [Link Title](http://example.com).',
  },
  optional: {id: 'channel_modal.optional', defaultMessage: '(optional)'},
});

export function ChannelInfoForm({channelId, fields, onChange, error, headerOnly, offersPrivate}: Props) {
  const {formatMessage} = useIntl();
  const area = useRef<View>(null);
  const headerBox = useRef<View>(null);
  const purposeInput = useRef<FloatingTextInputRef>(null);
  const headerInput = useRef<FloatingTextInputRef>(null);
  const [isInHeader, setIsInHeader] = useState(false);
  const [scrollOffset, setScrollOffset] = useState(0);
  const noteScroll = useDebounce(setScrollOffset, SCROLL_REST_MS);
  const optional = (label: MessageDescriptor) => `${formatMessage(label)} ${formatMessage(messages.optional)}`;

  return (
    <View ref={area} collapsable={false} style={styles.fill}>
      <KeyboardAwareScrollView
        bottomOffset={ROOM_ABOVE_KEYBOARD}
        keyboardShouldPersistTaps='handled'
        onScroll={({nativeEvent}) => noteScroll(nativeEvent.contentOffset.y)}
        scrollEventThrottle={SCROLL_REST_MS / 2}
        contentContainerStyle={styles.column}
        testID='create_or_edit_channel.scroll_view'
      >
        {Boolean(error) && (
          <ErrorTextComponent error={error} textStyle={styles.error} testID='edit_channel_info.error.text' />
        )}
        {offersPrivate && (
          <OptionItem
            type='toggle'
            icon='lock-outline'
            label={formatMessage(messages.makePrivate)}
            description={formatMessage(messages.makePrivateHelp)}
            selected={fields.isPrivate}
            action={(isPrivate) => onChange({isPrivate})}
            testID='channel_info_form.make_private'
          />
        )}
        {!headerOnly && (
          <>
            <FloatingTextInput
              autoFocus={device.hasMouse()}
              label={formatMessage(messages.name)}
              placeholder={formatMessage(messages.nameExample)}
              maxLength={MAX_CHANNEL_NAME_LENGTH}
              value={fields.displayName}
              onChangeText={(displayName) => onChange({displayName})}
              returnKeyType='next'
              onSubmitEditing={() => purposeInput.current?.focus()}
              testID='channel_info_form.display_name.input'
            />
            <FloatingTextInput
              ref={purposeInput}
              label={optional(messages.purpose)}
              placeholder={formatMessage(messages.purposeExample)}
              helpText={formatMessage(messages.purposeHelp)}
              value={fields.purpose}
              onChangeText={(purpose) => onChange({purpose})}
              returnKeyType='next'
              onSubmitEditing={() => headerInput.current?.focus()}
              testID='channel_info_form.purpose.input'
            />
          </>
        )}
        <View ref={headerBox} collapsable={false}>
          <FloatingTextInput
            ref={headerInput}
            multiline
            autoFocus={headerOnly}
            label={optional(messages.header)}
            placeholder={formatMessage(messages.headerExample)}
            helpText={formatMessage(messages.headerHelp)}
            value={fields.header}
            onChangeText={(header) => onChange({header})}
            onFocus={() => setIsInHeader(true)}
            onBlur={() => setIsInHeader(false)}
            testID='channel_info_form.header.input'
          />
        </View>
      </KeyboardAwareScrollView>
      {isInHeader && (
        <HeaderSuggestions
          area={area}
          field={headerBox}
          scrollOffset={scrollOffset}
          channelId={channelId}
          value={fields.header}
          updateValue={(header) => onChange({header})}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: {flex: 1},
  column: {...PAGE_COLUMN, gap: 24, paddingVertical: 32},
  error: {...typography('Body', 100), marginVertical: 0, textAlign: 'center'},
});
