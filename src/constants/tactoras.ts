export const TACTORA_RUN_TYPES = {
  /** Started from a template. */
  TactoraType: 'tactora',
  ChannelChecklistType: 'channelChecklist',
} as const;
