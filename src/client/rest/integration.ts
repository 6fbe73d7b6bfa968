import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {
  ActionResponse,
  CommandArgs,
  CommandSuggestion,
  DialogLookupResponse,
  DialogResponse,
  DialogSubmission,
  SlashCommand,
} from '@/types/integration';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';

export class ClientIntegrations extends ClientBase {
  async getCommandsList(teamId: string): Promise<SlashCommand[]> {
    return this.getList(`${this.getCommandsRoute()}${buildQueryString({team_id: teamId})}`);
  }

  async getAutocompleteCommandsList(teamId: string, page = 0, perPage = PER_PAGE_DEFAULT): Promise<SlashCommand[]> {
    const query = buildQueryString({page, per_page: perPage});
    return this.getList(`${this.getTeamRoute(teamId)}/commands/autocomplete${query}`);
  }

  async getCommandAutocompleteSuggestionsList(
    userInput: string,
    teamId: string,
    channelId: string,
    rootId?: string,
  ): Promise<CommandSuggestion[]> {
    const query = buildQueryString({user_input: userInput, team_id: teamId, channel_id: channelId, root_id: rootId});
    return this.getList(`${this.getTeamRoute(teamId)}/commands/autocomplete_suggestions${query}`);
  }

  async executeCommand(command: string, args: Partial<CommandArgs> = {}): Promise<ActionResponse> {
    return this.post(`${this.getCommandsRoute()}/execute`, {command, ...args}, {mayWait: true});
  }

  async addCommand(command: Partial<SlashCommand>): Promise<SlashCommand> {
    return this.post(this.getCommandsRoute(), command);
  }

  async submitInteractiveDialog(submission: DialogSubmission): Promise<DialogResponse> {
    return this.post(`${this.urlVersion}/actions/dialogs/submit`, submission);
  }

  async lookupInteractiveDialog(lookup: DialogSubmission): Promise<DialogLookupResponse> {
    return this.post(`${this.urlVersion}/actions/dialogs/lookup`, lookup);
  }
}
