import {useState} from 'react';

export type ServerDraft = {url: string; displayName: string; preauthSecret: string};

/** Why a form was refused, and the field that is to blame. */
export type Refusal = {field: keyof ServerDraft; message: string};

export type DraftState = ReturnType<typeof useServerDraft>;

/** A mistake shows under its field until something changes that could mend it. */
const MENDED_BY: Record<keyof ServerDraft, (keyof ServerDraft)[]> = {
  url: ['url', 'preauthSecret'],
  displayName: ['displayName', 'url'],
  preauthSecret: ['preauthSecret', 'url'],
};

export function useServerDraft(initial: Partial<ServerDraft>) {
  const [draft, setDraft] = useState<ServerDraft>({url: '', displayName: '', preauthSecret: '', ...initial});
  const [refusal, setRefusal] = useState<Refusal>();
  const [showAdvancedOptions, setShowAdvancedOptions] = useState(false);

  function change(field: keyof ServerDraft, text: string) {
    setDraft((before) => ({...before, [field]: text}));
    setRefusal((before) => (before && MENDED_BY[before.field].includes(field) ? undefined : before));
  }

  function refuse(next: Refusal | undefined) {
    setRefusal(next);
    if (next?.field === 'preauthSecret') {
      setShowAdvancedOptions(true);
    }
  }

  /** The props that connect a text field to the draft. */
  const bind = (field: keyof ServerDraft) => ({
    value: draft[field],
    error: refusal?.field === field ? refusal.message : undefined,
    onChangeText: (text: string) => change(field, text),
  });

  return {draft, refusal, change, refuse, bind, showAdvancedOptions, setShowAdvancedOptions};
}

/** The secret as it is sent to the server. */
export function secretOf({preauthSecret}: ServerDraft): string | undefined {
  return preauthSecret.trim() || undefined;
}
