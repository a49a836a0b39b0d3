import WebView from 'react-native-webview';
import type { PaymentPageProps } from './paymentPageKit';

/** A payment provider's own page, kept to where it may go. */
export function PaymentPage({
  url,
  isAllowed,
  onMessage,
  onLoadError,
  onHttpError,
}: PaymentPageProps) {
  return (
    <WebView
      source={{ uri: url }}
      originWhitelist={['*']}
      enableApplePay
      javaScriptEnabled
      domStorageEnabled
      startInLoadingState
      setSupportMultipleWindows={false}
      onOpenWindow={() => undefined}
      onShouldStartLoadWithRequest={isAllowed}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data, nativeEvent.url)}
      onError={onLoadError}
      onHttpError={onHttpError}
      // Short of memory, Android ends the page's process and leaves a blank view.
      onRenderProcessGone={onLoadError}
    />
  );
}
