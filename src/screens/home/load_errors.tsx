import {useIntl} from 'react-intl';

import {retryInitialChannel, retryInitialTeamAndChannel} from '@/actions/remote/sync/retry';
import {LoadingErrorIllustration} from '@/components/illustrations/channel_list';
import {EmptyView} from '@/components/states/empty_view';
import {useObservedAll} from '@/database/hooks';
import {observeCurrentTeam} from '@/database/queries/team';
import {useServer, useServerUrl} from '@/database/server_context';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {whileTeamLoads} from '@/utils/team_loading';

export function LoadChannelsError() {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const current = useObservedAll(() => ({team: observeCurrentTeam(database)}), [database]);
  if (!current?.team) {
    return current && <LoadTeamsError />;
  }
  const {id, displayName} = current.team;
  return (
    <LoadingError
      title={intl.formatMessage(
        {id: 'load_channels_error.title', defaultMessage: "Couldn't load {teamDisplayName}"},
        {teamDisplayName: displayName},
      )}
      message={intl.formatMessage({
        id: 'load_channels_error.message',
        defaultMessage: 'There was a problem loading content for this team.',
      })}
      onRetry={() => retryInitialChannel(serverUrl, id)}
    />
  );
}

export function LoadCategoriesError() {
  const intl = useIntl();
  const {serverUrl, displayName} = useServer();
  return (
    <LoadingError
      title={intl.formatMessage(
        {id: 'load_categories_error.title', defaultMessage: "Couldn't load categories for {serverName}"},
        {serverName: displayName},
      )}
      message={intl.formatMessage({
        id: 'load_categories_error.message',
        defaultMessage: 'There was a problem loading content for this server.',
      })}
      onRetry={() => retryInitialTeamAndChannel(serverUrl)}
    />
  );
}

function LoadTeamsError() {
  const intl = useIntl();
  const {serverUrl, displayName} = useServer();
  return (
    <LoadingError
      title={intl.formatMessage(
        {id: 'load_teams_error.title', defaultMessage: "Couldn't load {serverName}"},
        {serverName: displayName},
      )}
      message={intl.formatMessage({
        id: 'load_teams_error.message',
        defaultMessage: 'There was a problem loading content for this server.',
      })}
      onRetry={() => retryInitialTeamAndChannel(serverUrl)}
    />
  );
}

function LoadingError({title, message, onRetry}: {title: string; message: string; onRetry: () => Promise<unknown>}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  // While this runs, the team counts as loading. So the list shows its spinner instead of the error.
  const [retry] = useOneAtATime(() => whileTeamLoads(serverUrl, onRetry));
  return (
    <EmptyView
      isOnSidebar
      drawing={<LoadingErrorIllustration />}
      title={title}
      text={message}
      button={{text: intl.formatMessage({id: 'loading_error.retry', defaultMessage: 'Retry'}), onPress: retry}}
    />
  );
}
