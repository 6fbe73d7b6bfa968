import type {IntlShape} from 'react-intl';

import type {AppCallResponse, AppField, AppForm, AppFormValue, AppSelectOption} from '@/types/app';

export type FormValues = Record<string, AppFormValue>;

export type Refusal = {refusal: Pick<AppCallResponse, 'text' | 'data'>};

/** One page of a form, and where its answers lead. An answer changes nothing in it: after a refusal all is as before. */
export type FormStep = {
  form: AppForm;
  /** `finish` is for after the form has closed. */
  submit: (values: FormValues) => Promise<Refusal | {next: FormStep} | {finish: () => Promise<void>}>;
  /** Asks for the page anew, after a change of that field. */
  refresh: (field: AppField, values: FormValues) => Promise<Refusal | {next: FormStep}>;
  lookUp: (field: AppField, values: FormValues, typed: string) => Promise<Refusal | {items: AppSelectOption[]}>;
  /** Tells that no answer will come. */
  cancel?: () => void;
};

/** Where the answers of a form go. */
export type Recipient = {serverUrl: string; intl: IntlShape};
