import {useEffect, useRef, useState, type CSSProperties, type FocusEvent, type KeyboardEvent} from 'react';

import {useBackKey} from '@/utils/hooks/use_back_key';

import type {DatePickerDriver, DatePickerProps} from '.';
import {fromFieldText, toFieldText} from './field_text';

export const driver: DatePickerDriver = {DatePicker: (props) => <Field key={props.mode} {...props} />};

/** A field changes with every typed digit, so only a day clicked in the calendar counts without Enter or the button. */
function Field(props: DatePickerProps) {
  const {value, mode, minimumDate, maximumDate, timeZoneName, themeVariant, textColor, onChange} = props;
  const field = useRef<HTMLInputElement>(null);
  const isTyping = useRef(false);
  const isPressing = useIsPressing();
  const [rounded, setRounded] = useState('');
  const bound = (date?: Date) => (date && mode === 'date' ? toFieldText(date, mode, timeZoneName) : undefined);

  useEffect(() => {
    // In a sheet that is still growing, the browser would scroll the sheet itself to show the field.
    field.current?.focus({preventScroll: true});
    if (mode === 'date' && navigator.userActivation.isActive) {
      field.current?.showPicker();
    }
  }, [mode]);

  useBackKey(() => onChange({type: 'dismissed'}));

  function choose() {
    if (field.current?.reportValidity()) {
      onChange({type: 'set'}, fromFieldText(field.current.value, props));
    }
  }

  /** If the user types a time and presses Save without Enter, that time counts. */
  function keepTyped({currentTarget, relatedTarget}: FocusEvent) {
    const isLeft = document.hasFocus() && !currentTarget.contains(relatedTarget);
    if (!isLeft || !field.current?.validity.valid || field.current.value === field.current.defaultValue) {
      return;
    }
    if (isPressing.current) {
      // Waits for the end of the press. If the field vanished now, the Save button would move away from the pointer.
      window.addEventListener('mouseup', choose, {capture: true, once: true});
    } else {
      choose();
    }
  }

  function takeClickedDay() {
    if (!isTyping.current) {
      choose();
    }
  }

  /** Shows the time to which a typed one will be rounded if the picker only allows steps. */
  function showRoundedTime() {
    const text = field.current?.value;
    const time = text && fromFieldText(text, props);
    const isOnStep = !time || toFieldText(time, mode, timeZoneName) === text;
    // In the format in which the browser's field shows the time.
    const format = {hour: 'numeric', minute: '2-digit', timeZone: timeZoneName} as const;
    setRounded(isOnStep ? '' : time.toLocaleTimeString(undefined, format));
  }

  function handleKey(event: KeyboardEvent) {
    isTyping.current = true;
    if (event.key === 'Enter') {
      event.preventDefault();
      choose();
    }
  }

  return (
    <div onBlur={keepTyped} style={{...styles.row, color: textColor, colorScheme: themeVariant}}>
      <input
        ref={field}
        type={mode}
        required
        defaultValue={toFieldText(value, mode, timeZoneName)}
        min={bound(minimumDate)}
        max={bound(maximumDate) ?? (mode === 'date' ? '9999-12-31' : undefined)}
        onKeyDown={handleKey}
        onKeyUp={() => (isTyping.current = false)}
        onChange={mode === 'date' ? takeClickedDay : showRoundedTime}
        aria-label={props.accessibilityLabel}
        data-testid={props.testID}
        style={styles.control}
      />
      {rounded && <output style={{alignSelf: 'center', font: FONT}}>→ {rounded}</output>}
      <button type='button' onClick={choose} style={{...styles.control, cursor: 'pointer'}}>
        {'OK'}
      </button>
    </div>
  );
}

/** Whether a button of the mouse is held down, anywhere on the page. */
function useIsPressing() {
  const isPressing = useRef(false);
  useEffect(() => {
    const closing = new AbortController();
    const options = {capture: true, signal: closing.signal};
    window.addEventListener('mousedown', () => (isPressing.current = true), options);
    window.addEventListener('mouseup', () => (isPressing.current = false), options);
    return () => closing.abort();
  }, []);
  return isPressing;
}

const FONT = '16px OpenSans, sans-serif';

const styles = {
  row: {display: 'flex', justifyContent: 'center', gap: 8, padding: 8},
  control: {
    padding: '10px 16px',
    border: '1px solid color-mix(in srgb, currentColor 24%, transparent)',
    borderRadius: 4,
    background: 'transparent',
    color: 'inherit',
    font: FONT,
  },
} satisfies Record<string, CSSProperties>;
