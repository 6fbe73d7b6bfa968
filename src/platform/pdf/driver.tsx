import {lazy, Suspense, useEffect, useEffectEvent, useRef, useState} from 'react';
import {View} from 'react-native';

import type {PdfDriver, SecurePdfViewProps} from '.';
import {fileAddress} from '../files/paths';
import {reportPasswordDemand} from './attempts';
import {faultOf} from './source';

export const driver: PdfDriver = {SecurePdfView};

const MAX_ZOOM = 5;
const PASSWORD_DEMAND = /password/i;

/** Loaded with the first document, because few people open one. */
const Reader = lazy(() => import('react-native-pdf'));

function SecurePdfView({source, password, allowLinks, style, ...events}: SecurePdfViewProps) {
  const fault = faultOf(source);
  const reportFault = useEffectEvent(() => fault && events.onLoadError({fault, message: `The file is ${fault}.`}));
  useEffect(() => {
    reportFault();
  }, [source]);

  // `given` is the `password` of the last drawing. After a wrong one it is undefined, which starts no new attempt.
  const [attempt, setAttempt] = useState<{count: number; tried?: string; given?: string}>({count: 0});
  if (password !== attempt.given) {
    const next = password === undefined ? attempt : {count: attempt.count + 1, tried: password};
    setAttempt({...next, given: password});
  }
  const answered = useRef(-1);

  // The reader opens the file anew whenever it comes back into the window, and complains anew.
  function handleError({message}: {message?: string}) {
    if (answered.current === attempt.count) {
      return;
    }
    answered.current = attempt.count;
    if (PASSWORD_DEMAND.test(message ?? '')) {
      reportPasswordDemand(attempt.count, events);
    } else {
      events.onLoadError({fault: 'damaged', message: message ?? ''});
    }
  }

  return (
    <View style={style}>
      {!fault && (
        <Suspense fallback={null}>
          <Reader
            // A new key for each attempt, because entering the same password again would otherwise change nothing.
            key={attempt.count}
            // Encoded once more, because the library decodes the address by itself.
            source={{uri: encodeURIComponent(fileAddress(source))}}
            password={attempt.tried}
            maxScale={MAX_ZOOM}
            renderActivityIndicator={() => <View />}
            onLoadComplete={events.onLoad}
            onError={handleError}
            onPageSingleTap={events.onTap}
            onPressLink={(url) => (allowLinks ? events.onLinkPressed({url}) : events.onLinkPressedDisabled())}
            style={{flex: 1, backgroundColor: 'transparent'}}
          />
        </Suspense>
      )}
    </View>
  );
}
