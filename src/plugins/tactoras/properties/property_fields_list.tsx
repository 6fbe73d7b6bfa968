import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';

import {fetchTactoraRunPropertyFields} from '../run_actions';
import type {RunProperty} from './properties';
import {ChoiceProperty, TextProperty} from './property_rows';

type Props = {runId: string; properties: readonly RunProperty[]; isReadOnly: boolean};

/** The fields that the people of a run fill in besides its tasks. */
export function PropertyFieldsList({runId, properties, isReadOnly}: Props) {
  const serverUrl = useServerUrl();
  const styles = getStyles(useTheme());
  useFetchOnOpen(() => fetchTactoraRunPropertyFields(serverUrl, runId));
  return (
    <View testID='tactora_run.property_fields'>
      <FormattedText
        id='tactoras.tactora_run.property_fields'
        defaultMessage='Property Fields'
        role='heading'
        aria-level={2}
        style={styles.heading}
      />
      {properties.map((property) => {
        const props = {property, runId, isDisabled: isReadOnly};
        switch (property.type) {
          case 'text':
            return <TextProperty key={property.id} {...props} />;
          case 'select':
          case 'multiselect':
            return <ChoiceProperty key={property.id} {...props} />;
          default:
            return null;
        }
      })}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  heading: {...typography('Heading', 200), color: theme.centerChannelColor},
}));
