import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';
import type {ActionResponse} from '@/types/integration';
import type {RawPropertyValue} from '@/types/property';
import type {
  ChecklistItemState,
  RawRunPropertyField,
  RawTactora,
  RawTactoraRun,
  StatusUpdate,
  TactoraPage,
  TactoraRunMetadata,
  TactoraRunsParams,
  TactorasParams,
} from '@/types/tactora';
import {safeArrayCast} from '@/utils/json';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';

/** Checklists and tasks are addressed by position. A repeated change could hit another one that has moved there. */
const ONCE = {noRetry: true};

type ItemFields = {title: string; description?: string};

/** Checklists and their items are addressed by their position in the run, counting from 0. */
export class ClientTactoras extends ClientBase {
  async fetchTactoras(params: TactorasParams): Promise<TactoraPage<RawTactora>> {
    return wholePage(await this.get(`${this.getTactorasRoute()}/tactoras${buildQueryString(params)}`));
  }

  async fetchTactoraRuns(
    params: TactoraRunsParams,
    groupLabel?: RequestGroupLabel,
  ): Promise<TactoraPage<RawTactoraRun>> {
    const query = buildQueryString({...params, statuses: params.statuses?.join(',')});
    return wholePage(await this.get(`${this.getTactoraRunsRoute()}${query}`, {groupLabel}));
  }

  async fetchTactoraRun(runId: string, groupLabel?: RequestGroupLabel): Promise<RawTactoraRun> {
    return this.get(this.getTactoraRunRoute(runId), {groupLabel});
  }

  async fetchTactoraRunMetadata(runId: string): Promise<TactoraRunMetadata> {
    return this.get(`${this.getTactoraRunRoute(runId)}/metadata`);
  }

  async createTactoraRun(
    tactoraId: string,
    ownerUserId: string,
    teamId: string,
    name: string,
    description: string,
    channelId?: string,
    createPublicRun?: boolean,
  ): Promise<RawTactoraRun> {
    return this.post(this.getTactoraRunsRoute(), {
      owner_user_id: ownerUserId,
      team_id: teamId,
      name,
      description,
      tactora_id: tactoraId,
      channel_id: channelId,
      create_public_run: createPublicRun,
    });
  }

  async patchTactoraRun(runId: string, patch: {name: string; summary?: string}): Promise<void> {
    await this.patch(this.getTactoraRunRoute(runId), patch);
  }

  async setOwner(runId: string, ownerId: string): Promise<void> {
    await this.post(`${this.getTactoraRunRoute(runId)}/owner`, {owner_id: ownerId});
  }

  async finishRun(runId: string): Promise<void> {
    await this.put(`${this.getTactoraRunRoute(runId)}/finish`, {});
  }

  async postStatusUpdate(
    runId: string,
    {message, reminder, finishRun}: StatusUpdate,
    dialogFields: {user_id: string; channel_id: string; team_id: string},
  ): Promise<void> {
    await this.post(`${this.getTactoraRunRoute(runId)}/update-status-dialog`, {
      type: 'dialog_submission',
      callback_id: '',
      state: '',
      cancelled: false,
      ...dialogFields,
      submission: {message, reminder: reminder?.toFixed() ?? '', finish_run: finishRun},
    });
  }

  async renameChecklist(runId: string, checklist: number, title: string): Promise<void> {
    await this.putOnce(`${this.getChecklistRoute(runId, checklist)}/rename`, {title});
  }

  async addChecklistItem(runId: string, checklist: number, fields: ItemFields): Promise<void> {
    await this.post(`${this.getChecklistRoute(runId, checklist)}/add`, fields);
  }

  async updateChecklistItem(runId: string, checklist: number, item: number, fields: ItemFields): Promise<void> {
    await this.putOnce(this.getChecklistItemRoute(runId, checklist, item), fields);
  }

  async deleteChecklistItem(runId: string, checklist: number, item: number): Promise<void> {
    await this.delete(this.getChecklistItemRoute(runId, checklist, item), ONCE);
  }

  async setChecklistItemState(
    runId: string,
    checklist: number,
    item: number,
    newState: ChecklistItemState,
  ): Promise<void> {
    await this.putOnce(`${this.getChecklistItemRoute(runId, checklist, item)}/state`, {new_state: newState});
  }

  async skipChecklistItem(runId: string, checklist: number, item: number): Promise<void> {
    await this.putOnce(`${this.getChecklistItemRoute(runId, checklist, item)}/skip`, '');
  }

  async restoreChecklistItem(runId: string, checklist: number, item: number): Promise<void> {
    await this.putOnce(`${this.getChecklistItemRoute(runId, checklist, item)}/restore`, '');
  }

  /** An empty id removes the assignee. */
  async setAssignee(runId: string, checklist: number, item: number, assigneeId: string): Promise<void> {
    await this.putOnce(`${this.getChecklistItemRoute(runId, checklist, item)}/assignee`, {assignee_id: assigneeId});
  }

  /** Without a date, the due date is removed. */
  async setDueDate(runId: string, checklist: number, item: number, dueDate?: number): Promise<void> {
    await this.putOnce(`${this.getChecklistItemRoute(runId, checklist, item)}/duedate`, {due_date: dueDate});
  }

  async setChecklistItemCommand(runId: string, checklist: number, item: number, command: string): Promise<void> {
    await this.putOnce(`${this.getChecklistItemRoute(runId, checklist, item)}/command`, {command});
  }

  async runChecklistItemSlashCommand(runId: string, checklist: number, item: number): Promise<ActionResponse> {
    return this.post(`${this.getChecklistItemRoute(runId, checklist, item)}/run`);
  }

  async fetchRunPropertyFields(runId: string, updatedSince?: number): Promise<RawRunPropertyField[]> {
    const path = `${this.getTactoraRunRoute(runId)}/property_fields${sinceQuery(updatedSince)}`;
    return safeArrayCast(await this.get<RawRunPropertyField[]>(path));
  }

  async fetchRunPropertyValues(runId: string, updatedSince?: number): Promise<RawPropertyValue[]> {
    const path = `${this.getTactoraRunRoute(runId)}/property_values${sinceQuery(updatedSince)}`;
    return safeArrayCast(await this.get<RawPropertyValue[]>(path));
  }

  /** The value of a "multiselect" field is its option ids, joined by commas. */
  async setRunPropertyValue(
    runId: string,
    fieldId: string,
    value: string | undefined,
    fieldType?: string,
  ): Promise<RawPropertyValue> {
    return this.put(`${this.getTactoraRunRoute(runId)}/property_fields/${pathSegment(fieldId)}/value`, {
      value: fieldType === 'multiselect' ? (value ?? '').split(',').filter(Boolean) : value,
    });
  }

  getTactorasRoute() {
    return `${this.getPluginRoute(TACTORAS_PLUGIN_ID)}/api/v0`;
  }

  getTactoraRunsRoute() {
    return `${this.getTactorasRoute()}/runs`;
  }

  getTactoraRunRoute(runId: string) {
    return `${this.getTactoraRunsRoute()}/${pathSegment(runId)}`;
  }

  getChecklistRoute(runId: string, checklist: number) {
    return `${this.getTactoraRunRoute(runId)}/checklists/${checklist}`;
  }

  getChecklistItemRoute(runId: string, checklist: number, item: number) {
    return `${this.getChecklistRoute(runId, checklist)}/item/${item}`;
  }

  private async putOnce(positionedRoute: string, body: unknown): Promise<void> {
    await this.put(positionedRoute, body, ONCE);
  }
}

/** An answer without a body is an empty page. */
function wholePage<Item>(page: Partial<TactoraPage<Item>>): TactoraPage<Item> {
  return {total_count: 0, page_count: 0, has_more: false, ...page, items: safeArrayCast(page.items)};
}

function sinceQuery(updatedSince?: number): string {
  return updatedSince ? buildQueryString({updated_since: updatedSince}) : '';
}
