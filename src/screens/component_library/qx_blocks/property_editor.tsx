import {useState} from 'react';

import {TextSetting} from '@/components/forms/text_setting';
import type {QxBlock} from '@/components/qx_blocks/model';
import {Screens} from '@/constants/screens';

import {Choices, Section, SwitchRow} from './controls';
import {type BlockPropertyField, formatPropertyValue, setPropertyValue} from './properties';

type Props = {block: QxBlock; field: BlockPropertyField; onChange: (block: QxBlock) => void};

/** What is typed stays in the field, also while it is half a JSON text; the block follows whenever it is valid. */
export function PropertyEditor({block, field, onChange}: Props) {
  const {key, type, options = []} = field;
  const stored = formatPropertyValue(block, field);
  const [typed, setTyped] = useState(stored);
  const edited = setPropertyValue(block, field, typed);

  function apply(text: string) {
    setTyped(text);
    const changed = setPropertyValue(block, field, text);
    if (changed) {
      onChange(changed);
    }
  }

  if (type === 'boolean') {
    return <SwitchRow label={key} value={stored === 'true'} onChange={(isOn) => apply(String(isOn))} />;
  }
  if (type === 'enum') {
    return (
      <Section title={key}>
        <Choices
          values={['', ...options]}
          labelOf={(value) => value || '(unset)'}
          selected={stored || undefined}
          onPress={apply}
        />
      </Section>
    );
  }
  return (
    <TextSetting
      label={key}
      value={typed}
      onChange={apply}
      placeholder={field.placeholder}
      multiline={type === 'json' || key === 'text'}
      errorText={edited ? undefined : 'Not valid, so the block keeps its last value.'}
      optional={setPropertyValue(block, field, '') !== undefined}
      location={Screens.COMPONENT_LIBRARY}
    />
  );
}
