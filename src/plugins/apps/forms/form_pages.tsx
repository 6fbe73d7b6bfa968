import {useRef, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {type ScrollView, StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {map} from 'rxjs';

import {Button} from '@/components/button';
import {Footer} from '@/components/forms/footer';
import {useModalHeader} from '@/components/navigation_header/modal_header';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import type {Screens} from '@/constants/screens';
import {LIST_COLUMN, MAX_DRAWN_PARTS} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {useAndroidHardwareBackHandler, useBackNavigation} from '@/managers/navigation/back';
import {closeForm} from '@/managers/navigation/navigate';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {preciseNow} from '@/platform/time';
import {useTheme} from '@/theme/provider';
import type {AppField, AppFormValue, AppSelectOption} from '@/types/app';
import {useIsMounted} from '@/utils/hooks/use_is_mounted';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {userZone} from '@/utils/timezone';
import {secureGetFromRecord} from '@/utils/type_tests';

import {findMistakes} from './checks';
import {FormField} from './field';
import {FormText} from './form_text';
import type {FormStep, Refusal} from './step';
import {initialValues, refreshedValues} from './values';

type Props = {
  first: FormStep;
  screen: typeof Screens.APPS_FORM | typeof Screens.DIALOG_ROUTER;
  closeTestID: string;
};

const messages = defineMessages({
  submit: {id: 'interactive_dialog.submit', defaultMessage: 'Submit'},
  unknownError: {id: 'apps.error.unknown', defaultMessage: 'Unknown error occurred.'},
  unknownField: {
    id: 'apps.error.responses.unknown_field_error',
    defaultMessage: 'An error occurred with a form field. Please contact the app developer.',
  },
});

/** The pause in typing after which a form is refreshed. */
const TYPING_PAUSE_MS = 500;
const DOUBLE_CLICK_MS = 500;
const ROOM_ABOVE_KEYBOARD = 62;

/** A form of one or several pages, each of which its app may change while it is filled in. */
export function FormPages(props: Props) {
  const {database} = useServer();
  const zone = useObserved(
    () => observeCurrentUser(database).pipe(map((user) => userZone(user?.timezone))),
    [database],
  );
  return zone === undefined ? null : <Pages {...props} zone={zone} />;
}

function Pages({first, screen, closeTestID, zone}: Props & {zone: string}) {
  const intl = useIntl();
  const theme = useTheme();
  const isMounted = useIsMounted();
  const scroller = useRef<Pick<ScrollView, 'scrollTo'>>(null);
  const tops = useRef(new Map<string | undefined, number>());
  const isDone = useRef(false);
  const turnedAt = useRef(-Infinity);

  const [step, setStep] = useState(first);
  const [values, setValues] = useState(() => initialValues(first.form, zone));
  const [errors, setErrors] = useState<{text?: string; fields: Record<string, string>}>({fields: {}});
  const {form} = step;
  const fields = (form.fields ?? []).filter(({name}) => name !== form.submit_buttons).slice(0, MAX_DRAWN_PARTS);
  const choice = form.fields?.find(({name}) => name === form.submit_buttons);
  const buttons = (choice?.options ?? []).slice(0, MAX_DRAWN_PARTS);

  const refreshes = useNewestRun();
  const refreshTimer = useLatestTimer();
  const changedSince = useRef(new Set<string>());

  const [submit, isSubmitting] = useOneAtATime(async (buttonValue?: string) => {
    // The second half of a double click must not send the next page.
    if (preciseNow() - turnedAt.current < DOUBLE_CLICK_MS) {
      return;
    }
    const mistakes = findMistakes(fields, values, intl);
    if (Object.keys(mistakes).length > 0) {
      setErrors({fields: mistakes});
      scrollTo(mistakes);
      return;
    }
    const answer = await step.submit(
      form.submit_buttons && buttonValue !== undefined ? {...values, [form.submit_buttons]: buttonValue} : values,
    );
    if ('finish' in answer) {
      if (isMounted.current) {
        isDone.current = true;
        await closeForm(screen);
      }
      await answer.finish();
    } else if ('refusal' in answer) {
      showRefusal(answer);
    } else {
      refreshes.cancel();
      refreshTimer.cancel();
      setStep(answer.next);
      setValues(initialValues(answer.next.form, zone));
      setErrors({fields: {}});
      turnedAt.current = preciseNow();
      scrollTo();
    }
  });

  useModalHeader({title: form.title ?? '', closeTestID});
  useHeaderButton({
    text: form.submit_label || intl.formatMessage(messages.submit),
    onPress: () => submit(),
    disabled: isSubmitting,
    hidden: buttons.length > 0,
    testID: 'interactive_dialog.submit.button',
  });
  useAndroidHardwareBackHandler(screen, () => closeForm(screen));
  useBackNavigation(() => {
    if (!isDone.current && !isSubmitting) {
      step.cancel?.();
    }
  });

  function change(field: AppField, value: AppFormValue) {
    const name = field.name ?? '';
    setValues((all) => ({...all, [name]: value}));
    // It is about the value before.
    clearError(name);
    changedSince.current.add(name);
    if (field.refresh) {
      refreshTimer.start(field.type === 'text' ? TYPING_PAUSE_MS : 0, () => refresh(field));
    }
  }

  const refresh = useLatestCallback(async (field: AppField) => {
    const isNewest = refreshes.begin();
    changedSince.current.clear();
    const answer = await step.refresh(field, values);
    if (!isNewest()) {
      return;
    }
    if ('refusal' in answer) {
      showRefusal(answer);
      return;
    }
    setStep(answer.next);
    setValues((all) => refreshedValues(answer.next.form, zone, all, changedSince.current));
    // It may tell of an earlier try.
    setErrors(({fields: mistakes}) => ({fields: mistakes}));
  });

  async function lookUp(field: AppField, typed: string): Promise<AppSelectOption[] | undefined> {
    const answer = await step.lookUp(field, values, typed);
    if ('items' in answer) {
      // It may tell of an earlier try.
      clearError(field.name ?? '');
      return answer.items.filter(({value}) => value?.trim());
    }
    const text = answer.refusal.text || intl.formatMessage(messages.unknownError);
    setErrors({fields: {[field.name ?? '']: text}});
    return undefined;
  }

  function clearError(name: string) {
    setErrors((all) => ({...all, fields: {...all.fields, [name]: ''}}));
  }

  function showRefusal({refusal: {text, data}}: Refusal) {
    const given = data?.errors ?? {};
    const names = Object.keys(given);
    const isKnown = fields.some(({name = ''}) => names.includes(name));
    const reason = names.length > 0 ? messages.unknownField : messages.unknownError;
    const shown = text || (isKnown ? '' : intl.formatMessage(reason));
    setErrors({text: shown, fields: given});
    scrollTo(shown ? undefined : given);
  }

  /** To the uppermost of the mistakes, or to the top. */
  function scrollTo(mistakes: Record<string, string> = {}) {
    const y = Math.min(...Object.keys(mistakes).map((name) => tops.current.get(name) ?? 0));
    scroller.current?.scrollTo({y: Number.isFinite(y) ? y : 0});
  }

  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='interactive_dialog.screen'>
      <KeyboardAwareScrollView
        ref={(view) => {
          scroller.current = view;
        }}
        bottomOffset={ROOM_ABOVE_KEYBOARD}
        keyboardShouldPersistTaps='handled'
        contentContainerStyle={styles.content}
      >
        <Footer errorText={errors.text} location={screen} />
        <FormText value={form.header} location={screen} />
        {fields.map((field) => {
          const name = field.name ?? '';
          return (
            <View
              key={name}
              onLayout={({nativeEvent: {layout}}) => tops.current.set(name, layout.y)}
              style={isSubmitting && styles.untouchable}
            >
              <FormField
                field={field}
                value={secureGetFromRecord(values, name)}
                errorText={secureGetFromRecord(errors.fields, name)}
                onChange={(value) => change(field, value)}
                lookUp={(typed) => lookUp(field, typed)}
                location={screen}
              />
            </View>
          );
        })}
        {buttons.length > 0 && (
          <View style={styles.buttons}>
            {buttons.map(({label = '', value}) => (
              <Button
                key={value}
                theme={theme}
                size='lg'
                text={label}
                onPress={() => submit(value)}
                disabled={isSubmitting}
              />
            ))}
          </View>
        )}
      </KeyboardAwareScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: LIST_COLUMN,
  content: {gap: 8, paddingBottom: 32},
  // A screen that a field opens would keep the sent form from closing.
  untouchable: {pointerEvents: 'none'},
  buttons: {gap: 12, margin: 15},
});
