package app.velacor;

import android.Manifest;
import android.content.Intent;
import android.graphics.BitmapFactory;
import android.graphics.Color;
import android.net.Uri;
import android.view.Window;
import androidx.core.content.pm.ShortcutInfoCompat;
import androidx.core.content.pm.ShortcutManagerCompat;
import androidx.core.graphics.drawable.IconCompat;
import androidx.core.view.WindowCompat;
import androidx.core.view.WindowInsetsControllerCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import java.io.IOException;
import java.io.InputStream;

/** What the app needs of an Android phone and no other plugin has. `src/shell/phone/android.ts` is its other side. */
@CapacitorPlugin(
    name = "Phone",
    permissions = {
        @Permission(alias = "camera", strings = { Manifest.permission.CAMERA }),
        @Permission(alias = "microphone", strings = { Manifest.permission.RECORD_AUDIO })
    }
)
public class PhonePlugin extends Plugin {

    /** Asks the phone to put an address of the app on its home screen, with a name and one of the app's own pictures. */
    @PluginMethod
    public void pin(PluginCall call) {
        String address = call.getString("address", "");
        Intent intent = new Intent(Intent.ACTION_VIEW, Uri.parse(address), getContext(), MainActivity.class);
        ShortcutInfoCompat.Builder shortcut = new ShortcutInfoCompat.Builder(getContext(), address)
            .setShortLabel(call.getString("name", ""))
            .setIntent(intent);
        try (InputStream picture = getContext().getAssets().open("public" + call.getString("picture"))) {
            shortcut.setIcon(IconCompat.createWithBitmap(BitmapFactory.decodeStream(picture)));
        } catch (IOException e) {
            shortcut.setIcon(IconCompat.createWithResource(getContext(), R.mipmap.ic_launcher));
        }
        JSObject answer = new JSObject();
        answer.put("asked", ShortcutManagerCompat.requestPinShortcut(getContext(), shortcut.build(), null));
        call.resolve(answer);
    }

    /** Gives the phone's bars the colour of the app, and signs that can be read on it. */
    @PluginMethod
    @SuppressWarnings("deprecation")
    public void paint(PluginCall call) {
        int colour = Color.parseColor(call.getString("colour"));
        boolean dark = call.getBoolean("dark", false);
        getActivity().runOnUiThread(() -> {
            Window window = getActivity().getWindow();
            window.setStatusBarColor(colour);
            window.setNavigationBarColor(colour);
            WindowInsetsControllerCompat bars = WindowCompat.getInsetsController(window, window.getDecorView());
            bars.setAppearanceLightStatusBars(!dark);
            bars.setAppearanceLightNavigationBars(!dark);
            call.resolve();
        });
    }
}
