import {useRef, useState} from 'react';
import {defineMessage, useIntl} from 'react-intl';

import type {Screens} from '@/constants/screens';
import {MAX_DRAWN_PARTS} from '@/constants/view';
import {useBackNavigation, useClose, useFormRequest, useLeaveWhen} from '@/managers/navigation/back';
import {preciseNow} from '@/platform/time';
import type {AppField, AppFormValue, AppSelectOption} from '@/types/app';
import {DOUBLE_TAP_DELAY} from '@/utils/functions';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {errorTextOf} from '../calls';
import {findMistakes} from './checks';
import type {FormStep, Refusal} from './step';
import {initialValues, refreshedValues} from './values';

export type FormPagesProps = {
  first: FormStep;
  screen: typeof Screens.APPS_FORM | typeof Screens.DIALOG_ROUTER;
  /** The user's time zone. */
  zone: string;
};

const UNKNOWN_FIELD = defineMessage({
  id: 'apps.error.responses.unknown_field_error',
  defaultMessage: 'An error occurred with a form field. Please contact the app developer.',
});

/** The pause in typing after which a form is refreshed. */
const TYPING_PAUSE_MS = 500;

/** The page that is being filled in. A refusal keeps it. Any other answer changes, replaces or closes it. */
export function useFormPages({first, screen, zone}: FormPagesProps) {
  const intl = useIntl();
  const close = useClose();
  const isDone = useRef(false);
  // Another form has opened above this one, which closes as soon as it shows again.
  const [isLeft, setIsLeft] = useState(false);
  useLeaveWhen(screen, isLeft);
  const turnedAt = useRef(-Infinity);

  const [step, setStep] = useState(first);
  const [values, setValues] = useState(() => initialValues(first.form, zone));
  const [errors, setErrors] = useState<{text?: string; fields: Record<string, string>}>({fields: {}});
  // The names of the fields to scroll to, or none for the top. Each new list scrolls again.
  const [wanted, setWanted] = useState<string[]>([]);
  const {form} = step;
  const fields = (form.fields ?? []).filter(({name}) => name !== form.submit_buttons).slice(0, MAX_DRAWN_PARTS);
  const choice = form.fields?.find(({name}) => name === form.submit_buttons);
  const buttons = (choice?.options ?? []).slice(0, MAX_DRAWN_PARTS);

  const refreshes = useNewestRun();
  const refreshTimer = useLatestTimer();
  const changedSince = useRef(new Set<string>());

  const ask = useFormRequest();
  const [submit, isSubmitting] = useOneAtATime(async (buttonValue?: string) => {
    // Whoever presses again while the answer is slow may meet the next page, and must not send that unseen.
    if (preciseNow() - turnedAt.current < DOUBLE_TAP_DELAY) {
      return;
    }
    const mistakes = findMistakes(fields, values, intl);
    if (Object.keys(mistakes).length > 0) {
      showErrors(mistakes);
      return;
    }
    const filledIn =
      form.submit_buttons && buttonValue !== undefined ? {...values, [form.submit_buttons]: buttonValue} : values;
    const answer = await ask(async () => {
      const given = await step.submit(filledIn);
      return 'refusal' in given ? {...given, error: {message: errorTextOf(given.refusal, intl)}} : given;
    });
    if ('finish' in answer) {
      isDone.current = true;
      setIsLeft(!(await close()));
      await answer.finish();
    } else if ('refusal' in answer) {
      showRefusal(answer);
    } else {
      turnTo(answer.next);
    }
  });

  function turnTo(next: FormStep) {
    refreshes.cancel();
    refreshTimer.cancel();
    setStep(next);
    setValues(initialValues(next.form, zone));
    showErrors({});
    turnedAt.current = preciseNow();
  }

  useBackNavigation(() => {
    if (!isDone.current && !isSubmitting) {
      step.cancel?.();
    }
  });

  function change(field: AppField, value: AppFormValue) {
    const name = field.name ?? '';
    setValues((all) => ({...all, [name]: value}));
    // The error was about the value before.
    clearError(name);
    changedSince.current.add(name);
    if (field.refresh) {
      refreshTimer.start(field.type === 'text' ? TYPING_PAUSE_MS : 0, () => refresh(field));
    }
  }

  const refresh = useLatestCallback(async (field: AppField) => {
    const isNewest = refreshes.begin();
    changedSince.current.clear();
    // The general error was about an earlier try.
    setErrors(({fields: mistakes}) => ({fields: mistakes}));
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
  });

  async function lookUp(field: AppField, typed: string): Promise<AppSelectOption[] | undefined> {
    const answer = await step.lookUp(field, values, typed);
    if ('items' in answer) {
      // The field's error may be about an earlier try.
      clearError(field.name ?? '');
      return answer.items.filter(({value}) => value?.trim());
    }
    setErrors({fields: {[field.name ?? '']: errorTextOf(answer.refusal, intl)}});
    return undefined;
  }

  function clearError(name: string) {
    setErrors((all) => ({...all, fields: {...all.fields, [name]: ''}}));
  }

  function showRefusal({refusal}: Refusal) {
    const given = refusal.data?.errors ?? {};
    const names = Object.keys(given);
    const isKnown = fields.some(({name = ''}) => names.includes(name));
    const reason = names.length > 0 ? intl.formatMessage(UNKNOWN_FIELD) : errorTextOf(refusal, intl);
    showErrors(given, refusal.text || (isKnown ? '' : reason));
  }

  /** Scrolls to the fields that are wrong, or to the top if there is a text about the whole form. */
  function showErrors(ofFields: Record<string, string>, text?: string) {
    setErrors({text, fields: ofFields});
    setWanted(text ? [] : Object.keys(ofFields));
  }

  return {form, fields, buttons, values, errors, wanted, isSubmitting, submit, change, lookUp};
}
