/*
 * Draws whole forms with steps whose answers the test holds back, and checks what the user sees
 * and what each step is asked. Holding the answers back makes it possible to press, type or open
 * another screen while a request is still under way. Most tests start with `openForm` and then
 * take turns between acting as the user and calling `answer`. The router of the test device shows
 * whether a form was left or closed.
 */
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {Screens} from '@/constants/screens';
import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';
import type {AppForm} from '@/types/app';

import {FormPages} from './form_pages';
import type {FormStep} from './step';

/**
 * `submit_buttons` names the field `do`, whose options are drawn as the buttons Save and Delete;
 * the pressed one is sent as the value of `do`.
 */
const form: AppForm = {
  submit_buttons: 'do',
  fields: [
    {name: 'title', type: 'text', label: 'Title', is_required: true},
    {
      name: 'place',
      type: 'radio',
      label: 'Place',
      refresh: true,
      options: [
        {label: 'Here', value: 'here'},
        {label: 'There', value: 'there'},
      ],
    },
    {
      name: 'do',
      type: 'static_select',
      options: [
        {label: 'Save', value: 'save'},
        {label: 'Delete', value: 'delete'},
      ],
    },
  ],
};

/** The step answers only when the test calls `answer`. */
async function openForm(changes: Partial<FormStep> = {}) {
  // Requests wait here in the order they were made, and `answer` settles the oldest.
  const answers: ((answer: never) => void)[] = [];
  const ask = () => jest.fn(() => new Promise<never>((resolve) => answers.push(resolve)));
  const step = {form, submit: ask(), refresh: ask(), lookUp: ask(), cancel: jest.fn(), ...changes};
  renderInApp(<FormPages first={step} screen={Screens.APPS_FORM} closeTestID='close' />, await signedInServer());
  const title = await screen.findByLabelText('Title');
  // Wrapped in `act` so that the form has taken in the answer before the test goes on. With no
  // request waiting it does nothing.
  const answer = (given: object) => act(async () => answers.shift()?.(given as never));
  return {step, title, answer, press: (name: string) => fireEvent.press(screen.getByText(name))};
}

test('what was typed stays after every refusal, and nothing goes out twice', async () => {
  const {step, title, answer, press} = await openForm();
  // The required title is still empty, so the form has to refuse by itself without asking the
  // step.
  press('Save');
  expect(await screen.findByText('This field is required.')).toBeVisible();
  expect(step.submit).not.toHaveBeenCalled();

  fireEvent.changeText(title, 'Milk');
  // The four cases are an error for a field that exists, one for a field the form doesn't have, a
  // text for the whole form, and a refusal that gives no reason.
  for (const [refusal, shown] of [
    [{data: {errors: {title: 'Too short'}}}, 'Too short'],
    [{data: {errors: {colour: 'Unknown'}}}, /^An error occurred with a form field/],
    [{text: 'Not today'}, 'Not today'],
    [{}, 'Unknown error occurred.'],
  ]) {
    // Save is pressed while Delete is still being answered and must be ignored.
    press('Delete');
    press('Save');
    await answer({refusal});
    expect(await screen.findByText(shown as string)).toBeVisible();
    expect(title.props.value).toBe('Milk');
  }
  // Eight presses in four rounds give four requests, and the last one carries `delete`, the first
  // button pressed in its round.
  expect(step.submit).toHaveBeenCalledTimes(4);
  expect(step.submit).toHaveBeenLastCalledWith({title: 'Milk', place: '', do: 'delete'});
});

test('a press that was meant for one page does not send the next', async () => {
  const {step, title, answer, press} = await openForm();
  const next = {...step, submit: jest.fn()};
  fireEvent.changeText(title, 'Milk');
  press('Save');
  // The next page leaves out the required title, so a missing value can't be what stops the second
  // press.
  await answer({next: {...next, form: {...form, fields: form.fields?.slice(1)}}});
  // Pressed as soon as the new page is there, like the second half of a double press.
  press('Save');
  expect(screen.queryByText('Title')).toBeNull();
  expect(next.submit).not.toHaveBeenCalled();
});

test('a refreshed form keeps what was typed while it was asked for', async () => {
  const {step, title, answer, press} = await openForm();
  const choose = async (place: string) => {
    press(place);
    // Gives the form time to ask for the refresh, so that there is a request for `answer` to
    // settle.
    await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
  };
  fireEvent.changeText(title, 'Old');
  await choose('Here');
  // A refused refresh shows its reason but keeps the form; the last line of the test checks that
  // the next successful refresh removes it.
  await answer({refusal: {text: 'Not now'}});
  expect(screen.getByText('Not now')).toBeVisible();
  await choose('There');
  expect(step.refresh).toHaveBeenCalledWith(expect.objectContaining({name: 'place'}), {
    title: 'Old',
    place: 'there',
    do: '',
  });
  // Typed after the refresh was asked for with `Old`, so the app can't know of it when it answers.
  fireEvent.changeText(title, 'New');
  const [titleField, place] = form.fields ?? [];
  const notes = {name: 'notes', type: 'text', label: 'Notes', value: 'Bring a chair'};
  // Three cases in one form: the title was changed meanwhile and keeps `New` over the app's value,
  // the place was not and follows the app back to `here`, and the notes are new and start with
  // their own value.
  await answer({
    next: {...step, form: {fields: [{...titleField, value: 'From the app'}, {...place, value: 'here'}, notes]}},
  });
  expect(screen.getByLabelText('Title').props.value).toBe('New');
  expect(screen.getByLabelText('Notes').props.value).toBe('Bring a chair');
  expect(screen.getByRole('radio', {name: 'Here'})).toBeChecked();
  expect(screen.queryByText('Not now')).toBeNull();
});

test('what need not be filled in can be emptied again', async () => {
  const options = [{label: 'Buy milk', value: 'milk'}];
  const {step, answer} = await openForm({
    form: {
      submit_buttons: 'do',
      fields: [
        {name: 'do', type: 'static_select', options},
        {name: 'title', type: 'text', label: 'Title', value: 'Shopping'},
        {name: 'day', type: 'date', label: 'Day', value: '2026-02-03'},
        {name: 'kind', type: 'static_select', label: 'Kind', value: 'milk', options},
        {name: 'same', type: 'radio', label: 'Same', value: 'milk', options},
        {name: 'must', type: 'radio', label: 'Must', value: 'milk', is_required: true, options},
      ],
    },
  });
  // Just these three are optional, filled in and without another way to be emptied. Title is a
  // text and Must is required, so no button to clear is left after the loop.
  for (const label of ['Day', 'Kind', 'Same']) {
    fireEvent.press(screen.getByLabelText(`Clear ${label}`));
  }
  expect(screen.queryByLabelText(/^Clear/)).toBeNull();
  // Found by its role, because the radio buttons carry the same label.
  fireEvent.press(screen.getByRole('button', {name: 'Buy milk'}));
  await answer({refusal: {text: 'No'}});
  // Cleared fields are sent as empty texts and not left out, so the app learns that they were
  // emptied.
  expect(step.submit).toHaveBeenCalledWith({
    do: 'milk',
    title: 'Shopping',
    day: '',
    kind: '',
    same: '',
    must: 'milk',
  });
});

test('leaving a form says so, unless it was sent', async () => {
  const first = await openForm();
  testDevice.router.leave();
  expect(first.step.cancel).toHaveBeenCalledTimes(1);
  // The first form has to go before the second opens, or leaving would concern both.
  screen.unmount();

  const second = await openForm();
  fireEvent.changeText(second.title, 'Milk');
  second.press('Save');
  const finish = jest.fn();
  // Once finished, the form no longer counts as abandoned, so leaving it must not call `cancel`.
  await second.answer({finish});
  testDevice.router.leave();
  expect(finish).toHaveBeenCalledTimes(1);
  expect(second.step.cancel).not.toHaveBeenCalled();
});

test('a form that was sent closes also when another one has opened above it meanwhile', async () => {
  const connection = connectRouter(testDevice.router.port);
  testDevice.router.setStack('channel', Screens.APPS_FORM);
  const {title, press, answer} = await openForm();
  fireEvent.changeText(title, 'Milk');
  press('Save');
  // Another screen comes to lie above the form while its answer is pending.
  act(() => testDevice.router.setStack('channel', Screens.APPS_FORM, Screens.DIALOG_ROUTER));
  await answer({finish: jest.fn()});
  // Going back now would close the wrong screen, so no move is expected until the form is on top
  // again.
  expect(testDevice.router.moves()).toEqual([]);
  act(() => testDevice.router.setStack('channel', Screens.APPS_FORM));
  await waitFor(() => expect(testDevice.router.moves()).toEqual([{kind: 'back'}]));
  connection.remove();
});

test('a form of any length is drawn as far as it may cost', async () => {
  const many = Array.from({length: 5000}, (_, index) => ({name: `${index}`, label: `${index}`, type: 'text'}));
  const options = many.map(({name}) => ({label: name, value: name}));
  await openForm({
    form: {
      fields: [
        {name: 'title', type: 'text', label: 'Title'},
        {name: 'kind', type: 'radio', label: 'Kind', options},
        ...many,
      ],
    },
  });
  // The radio field has 5000 options and draws 200 of them.
  expect(screen.getAllByRole('radio')).toHaveLength(200);
  // The form itself also stops at 200 fields. Title and Kind take two of these places, which
  // leaves 198 with a number as their label.
  expect(screen.getAllByLabelText(/^\d+$/)).toHaveLength(198);
});
