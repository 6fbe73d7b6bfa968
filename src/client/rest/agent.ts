import {AGENTS_PLUGIN_ID} from '@/constants/plugins';
import type {
  Agent,
  AiBotsAnswer,
  ChannelAnalysisAnswer,
  ChannelAnalysisOptions,
  RawAiThread,
  RawConversation,
  RewriteRequest,
  ToolCall,
} from '@/types/agent';
import {safeArrayCast} from '@/utils/json';
import {buildQueryString} from '@/utils/query_string';
import {isRecord} from '@/utils/type_tests';

import {ClientBase} from './base';
import {pathSegment} from './path_segment';

export class ClientAgents extends ClientBase {
  async getAgentsStatus(): Promise<{available?: boolean}> {
    return this.get(`${this.urlVersion}/agents/status`);
  }

  async getAgents(): Promise<Agent[]> {
    const answer = await this.get<Agent[] | {agents?: Agent[]}>(`${this.urlVersion}/agents`);
    return Array.isArray(answer) ? answer : safeArrayCast(answer.agents);
  }

  /** Returns the new text. If the answer has an unknown form, returns the whole answer. */
  async getRewrittenMessage({message, action, customPrompt, agentId}: RewriteRequest): Promise<unknown> {
    const body = {agent_id: agentId, message, action, custom_prompt: customPrompt};
    const answer = await this.post(`${this.getPostsRoute()}/rewrite`, body);
    return isRecord(answer) ? (answer.rewritten_text ?? answer) : answer;
  }

  async getAIBots(): Promise<AiBotsAnswer> {
    return this.get(`${this.getAgentsRoute()}/ai_bots`);
  }

  async getAIThreads(): Promise<RawAiThread[]> {
    return safeArrayCast(await this.get<RawAiThread[]>(`${this.getAgentsRoute()}/ai_threads`));
  }

  async getConversation(conversationId: string): Promise<RawConversation> {
    return this.get(`${this.getAgentsRoute()}/conversations/${pathSegment(conversationId)}`);
  }

  async doChannelAnalysis(
    channelId: string,
    analysisType: string,
    botUsername: string,
    options: ChannelAnalysisOptions = {},
  ): Promise<ChannelAnalysisAnswer> {
    const path = `${this.getAgentsRoute()}/channel/${pathSegment(channelId)}/analyze${buildQueryString({botUsername})}`;
    return this.post(path, {analysis_type: analysisType, ...options});
  }

  async stopGeneration(postId: string): Promise<void> {
    await this.post(`${this.getAgentPostRoute(postId)}/stop`);
  }

  async regenerateResponse(postId: string): Promise<void> {
    await this.post(`${this.getAgentPostRoute(postId)}/regenerate`);
  }

  async doLoopInAgent(postId: string, botUsername: string): Promise<void> {
    await this.post(`${this.getAgentPostRoute(postId)}/loop_in_agent${buildQueryString({botUsername})}`);
  }

  /** The tools' inputs and results, which only the user who asked the agent may see. */
  async getToolCallPrivate(postId: string): Promise<ToolCall[]> {
    return safeArrayCast(await this.get<ToolCall[]>(`${this.getAgentPostRoute(postId)}/tool_call_private`));
  }

  async getToolResultPrivate(postId: string): Promise<ToolCall[]> {
    return safeArrayCast(await this.get<ToolCall[]>(`${this.getAgentPostRoute(postId)}/tool_result_private`));
  }

  async submitToolApproval(postId: string, acceptedToolIds: string[]): Promise<void> {
    await this.post(`${this.getAgentPostRoute(postId)}/tool_call`, {accepted_tool_ids: acceptedToolIds});
  }

  async submitToolResult(postId: string, acceptedToolIds: string[]): Promise<void> {
    await this.post(`${this.getAgentPostRoute(postId)}/tool_result`, {accepted_tool_ids: acceptedToolIds});
  }

  getAgentsRoute() {
    return this.getPluginRoute(AGENTS_PLUGIN_ID);
  }

  getAgentPostRoute(postId: string) {
    return `${this.getAgentsRoute()}/post/${pathSegment(postId)}`;
  }
}
