export const TACTORA_RUN_TYPES = {
  /** Started from a template. */
  TactoraType: 'tactora',
  ChannelChecklistType: 'channelChecklist',
} as const;

export const TACTORAS_UPDATE_STATUS_POST_TYPE = 'custom_run_update';

export const TACTORA_RUN_FINISHED = 'Finished';
