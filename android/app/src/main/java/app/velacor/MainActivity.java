package app.velacor;

import android.content.Intent;
import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        // opened again from the list of recent apps: the shortcut of that time was not tapped now
        if ((getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0) getIntent().setData(null);
        registerPlugin(PhonePlugin.class);
        super.onCreate(savedInstanceState);
        // no white between the start screen and the first page
        if (getBridge() != null) getBridge().getWebView().setBackgroundColor(getColor(R.color.page));
    }
}
