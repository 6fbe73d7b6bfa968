import type {IntlShape} from 'react-intl';

import type {AppCallResponse, AppField, AppForm, AppFormValue, AppSelectOption} from '@/types/app';

export type FormValues = Record<string, AppFormValue>;

export type Refusal = {refusal: Pick<AppCallResponse, 'text' | 'data'>};

/** One page of a form, and the calls that it makes. After a refusal the page stays as it was. */
export type FormStep = {
  form: AppForm;
  /** `finish` is to be called after the form has closed. */
  submit: (values: FormValues) => Promise<Refusal | {next: FormStep} | {finish: () => Promise<void>}>;
  /** Asks the app for a new version of the page after the field has changed. */
  refresh: (field: AppField, values: FormValues) => Promise<Refusal | {next: FormStep}>;
  lookUp: (field: AppField, values: FormValues, typed: string) => Promise<Refusal | {items: AppSelectOption[]}>;
  /** Tells the app that the user has closed the form without an answer. */
  cancel?: () => void;
};

/** What each step needs to send its values. */
export type Recipient = {serverUrl: string; intl: IntlShape};
