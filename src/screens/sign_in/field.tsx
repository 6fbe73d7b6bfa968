import {type RefObject, useEffect, useRef} from 'react';

import {
  FloatingTextInput,
  type FloatingTextInputProps,
  type FloatingTextInputRef,
} from '@/components/floating_text_input';
import {PasswordInput} from '@/components/floating_text_input/password_input';

export type FieldRef = RefObject<FloatingTextInputRef | null>;
type FieldProps = Omit<FloatingTextInputProps, 'ref'> & {ref?: FieldRef; hasEye?: boolean};

export function useFieldRef(): FieldRef {
  return useRef(null);
}

/** A field of a sign-in form. It takes the focus when it gets an error, so that the user can correct it at once. */
export function Field({ref, hasEye, ...props}: FieldProps) {
  const ownRef = useFieldRef();
  const input = ref ?? ownRef;
  const mistake = props.error?.trim();

  useEffect(() => {
    if (mistake) {
      input.current?.focus();
    }
  }, [input, mistake]);

  const Input = hasEye ? PasswordInput : FloatingTextInput;
  return (
    <Input ref={input} rawInput blurOnSubmit={false} disableFullscreenUI enablesReturnKeyAutomatically {...props} />
  );
}
