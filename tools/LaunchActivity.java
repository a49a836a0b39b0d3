import android.app.Activity;
import android.content.Intent;
import android.os.Bundle;

/**
 * What the app's icon opens. The main activity would close whatever stands over it, such as a bank's
 * page that waits for somebody who is looking for a code among their mail.
 */
public class LaunchActivity extends Activity {
  @Override
  protected void onCreate(Bundle state) {
    super.onCreate(state);
    Intent intent = getIntent();
    // A notification comes this way too, and leads on from what is open.
    boolean isNotification =
        intent.hasExtra("google.message_id") || intent.hasExtra("notificationResponse");
    if (isTaskRoot() || isNotification) {
      startActivity(new Intent(intent).setClass(this, MainActivity.class));
    }
    finish();
  }
}
