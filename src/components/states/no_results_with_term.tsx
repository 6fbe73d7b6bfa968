import {useIntl} from 'react-intl';

import {SearchFilesIllustration, SearchIllustration} from '@/components/illustrations/search';
import {type TabType, TabTypes} from '@/constants/search';

import {EmptyView} from './empty_view';

/** Stands in the place of a list in which nothing matches what was typed. */
export function NoResultsWithTerm({term, type}: {term: string; type?: TabType}) {
  const intl = useIntl();
  const isForFiles = type === TabTypes.FILES;
  const searched = {term: term.trim()};
  return (
    <EmptyView
      drawing={isForFiles ? <SearchFilesIllustration /> : <SearchIllustration />}
      title={
        isForFiles
          ? intl.formatMessage(
              {id: 'mobile.no_results_with_term.files', defaultMessage: 'No files matching “{term}”'},
              searched,
            )
          : intl.formatMessage(
              {id: 'mobile.no_results_with_term.messages', defaultMessage: 'No matches found for “{term}”'},
              searched,
            )
      }
      text={intl.formatMessage({
        id: 'mobile.no_results.spelling',
        defaultMessage: 'Check the spelling or try another search.',
      })}
    />
  );
}
