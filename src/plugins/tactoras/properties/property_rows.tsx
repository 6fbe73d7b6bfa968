import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {KeyboardRoom} from '@/components/bottom_sheet/keyboard_room';
import {Button} from '@/components/button';
import {FloatingTextInput} from '@/components/floating_text_input';
import {useSelector} from '@/components/forms/use_selector';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {Loading} from '@/components/states/loading';
import {useServerUrl} from '@/database/server_context';
import {bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {withMark} from '@/utils/promises';

import {updateTactoraRunPropertyValue} from '../run_actions';
import {tellingRefusal} from '../telling_refusal';
import {useSavingText} from '../use_saving_text';
import type {RunProperty} from './properties';

const messages = defineMessages({
  edit: {id: 'tactoras.property_field.tap_to_edit', defaultMessage: 'Tap to edit'},
  select: {id: 'tactoras.property_field.tap_to_select', defaultMessage: 'Tap to select'},
  update: {id: 'mobile.managed_app.save', defaultMessage: 'Update'},
});

type Props = {property: RunProperty; runId: string; isDisabled: boolean};

/** A field whose text is edited in a sheet. */
export function TextProperty({property: {id, name, type, value}, runId, isDisabled}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const saveText = useSavingText(runId);
  const [isSaving, setIsSaving] = useState(false);

  function save(text: string) {
    const update = () => updateTactoraRunPropertyValue(serverUrl, runId, id, text, type);
    saveText(() =>
      withMark(
        () => setIsSaving(true),
        () => setIsSaving(false),
        update,
      ),
    );
    startDetached(dismissBottomSheet(), 'Closing the editor of a property');
  }

  const open = () => bottomSheet(() => <PropertyFieldEditor label={name} initialValue={value} onSave={save} />);
  return (
    <PropertyRow
      name={name}
      text={value}
      hint={intl.formatMessage(messages.edit)}
      isDisabled={isDisabled || isSaving}
      onPress={open}
      testID={`property_field.${id}`}
    />
  );
}

type EditorProps = {label: string; initialValue: string; onSave: (text: string) => void};

function PropertyFieldEditor({label, initialValue, onSave}: EditorProps) {
  const intl = useIntl();
  const [text, setText] = useState(initialValue);
  const save = usePreventDoubleTap(() => onSave(text));
  return (
    <>
      <View style={styles.editor}>
        <FloatingTextInput
          label={label}
          value={text}
          onChangeText={setText}
          onSubmitEditing={() => save()}
          autoFocus
          disableFullscreenUI
          testID='property_field.editor.input'
        />
        <Button
          size='lg'
          text={intl.formatMessage(messages.update)}
          onPress={() => save()}
          testID='property_field.editor.save.button'
        />
      </View>
      <KeyboardRoom />
    </>
  );
}

/** A field with options. One or several are chosen on a screen of its own. */
export function ChoiceProperty({property: {id, name, type, ...property}, runId, isDisabled}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const isMultiselect = type === 'multiselect';
  const [save, isSaving] = useOneAtATime((value: string) =>
    tellingRefusal(serverUrl, runId, updateTactoraRunPropertyValue(serverUrl, runId, id, value, type)),
  );
  const {open} = useSelector({
    options: property.options,
    selected: isMultiselect ? property.selectedIds : (property.selectedIds[0] ?? ''),
    isMultiselect,
    placeholder: name,
    onSelected: (selection) =>
      save(
        [selection]
          .flat()
          .map(({value}) => value)
          .join(),
      ),
  });
  return (
    <>
      <PropertyRow
        name={name}
        text={property.text}
        hint={intl.formatMessage(messages.select)}
        isDisabled={isDisabled || isSaving}
        onPress={open}
        testID={`property_field.${id}`}
      />
      {isSaving && <Loading size='small' containerStyle={styles.saving} />}
    </>
  );
}

type RowProps = {name: string; text: string; hint: string; isDisabled: boolean; onPress: () => void; testID: string};

function PropertyRow({name, text, hint, isDisabled, onPress, testID}: RowProps) {
  const rowStyles = getRowStyles(useTheme());
  return (
    <TouchFeedback
      litOnHover
      isFlush
      onPress={() => onPress()}
      disabled={isDisabled}
      style={rowStyles.row}
      testID={testID}
    >
      <Text style={rowStyles.text}>
        <Text style={rowStyles.name}>{`${name}: `}</Text>
        {text || <Text style={rowStyles.hint}>{hint}</Text>}
      </Text>
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({editor: {gap: 20, paddingTop: 8}, saving: {alignItems: 'flex-start'}});

const getRowStyles = makeStyleSheetFromTheme((theme) => ({
  row: {minHeight: 40, justifyContent: 'center', paddingVertical: 8},
  text: {...typography('Body', 200), color: theme.centerChannelColor},
  name: typography('Body', 200, 'SemiBold'),
  hint: {color: dimmedColor(theme)},
}));
